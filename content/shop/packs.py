"""Everything that is sold for money, wherever it stands: in the catalogue, the offers, the server's values and documents."""
import glob
import struct
from dataclasses import dataclass, field

from home.tables import LANDS, MAP
from shop.worth import *

REMOTE = load('shop/remote.json')
MESSAGES = load('shop/messages.json')
CONFIG = {file[:-5]: load('shop/config/' + file) for file in files('shop/config') if file.endswith('.json')}
CURRENCIES = {'coins', 'gems', 'energy', 'magicwand', 'eventenergy', 'npceventenergy'}

CATALOGUE = {row['Save ID']: row for row in rows('Catalog_Gems')}
BY_PAYMENT = {row.get('Orvel ID'): row for row in rows('Catalog_Gems')}
LANDS_FOR_SALE = {'premium_land': 'A6', 'premium_land_2': 'B6', 'premium_land_3': 'C6', 'premium_land_4': 'D6'}

# What stands for a pattern when its worth is asked.
EXAMPLES = {'config_object_CH': 'CH{}_A', 'building': 'A{}', 'character': 'NPC_B{}', 'config_lv_resource': 'PR_C5'}


# ================================================================ goods, as (name, count)
def goods_of(text, where, pattern=False, target=False):
    """ "name,count"; with `target` an area may follow, with `pattern` the name may be one"""
    part = str(text).split(',')
    is_right = len(part) in ((2, 3) if target else (2,)) and part[1].isdigit() and int(part[1]) > 0
    if not ok(is_right, where, f'"{text}" is not name,count'):
        return '', 0
    name, count = part[0], int(part[1])
    if pattern and (found := re.fullmatch(f'({"|".join(EXAMPLES)})(\\d*)', name)):
        return EXAMPLES[found[1]].format(found[2]), count
    ok(name.lower() in CURRENCIES or name in OBJECTS, where, f'{name} is unknown')
    ok(len(part) == 2 or part[2] in ('Garden', 'Level', 'Zoo', 'NpcEvent'), where, f'no such area {part[2:]}')
    return name, count


def all_goods(texts, where, **more):
    """of a list, or of an object whose keys only count"""
    return [goods_of(text, where, **more) for text in (texts.values() if isinstance(texts, dict) else texts)]


def gifts(rows_, where):
    """of {"name": ..., "num": ...}"""
    return [goods_of(f'{row["name"]},{row["num"]}', where) for row in rows_]


def bundle(row):
    """what a row of the catalogue holds"""
    gems = [('gems', row['Amount'])] if 'Amount' in row else []
    return gems + [
        (row[f'Bundle Item {i}'], row[f'Bundle Item {i} Count']) for i in range(1, 5) if f'Bundle Item {i}' in row
    ]


# ================================================================ packs
@dataclass
class Pack:
    where: str
    save: str  # under which the purchase is kept
    pay: str  # number by which the store knows its price
    price: float
    goods: list
    badge: float = None  # the multiple of its price that its panel promises
    gift: list = field(default_factory=list)  # what comes on top of it
    least: float = 1.25  # times as much as the best gem pack

    def __post_init__(self):
        self.pay, self.price = str(self.pay), float(self.price)  # files write both in two ways

    @property
    def times(self):
        """how much more it holds than the smallest gem pack for the same money"""
        return total(self.goods) / self.price / RATES[0]


SHELF = sorted((row for row in CATALOGUE.values() if row.get('Tag') == 'shop'), key=lambda row: row['Cost'])
RATES = [total(bundle(row)) / row['Cost'] for row in SHELF]  # gems for a dollar, smallest pack first


def cost_of(pay, where):
    """what the store asks for a payment id"""
    row = BY_PAYMENT.get(str(pay))
    return row['Cost'] if ok(row, where, f'payment id {pay} is not in the catalogue: add a row to Catalog_Gems') else 1


def promised(kind, value):
    """a badge says "3 times", or "50% more" """
    return float(value) if kind == 'Value' else 1 + float(value) / 100


def from_catalogue():
    for save, row in CATALOGUE.items():
        where, goods = 'catalogue ' + save, bundle(row)
        for name, count in goods:
            goods_of(f'{name},{count}', where)
        if save.startswith('product_') or row in SHELF or save in ('scorepass_reward', 'battlepass'):
            continue
        if 'Subscription Days' in row:
            goods = [(name, count * row['Subscription Days']) for name, count in goods]
        if save in LANDS_FOR_SALE:
            group = LANDS_FOR_SALE[save]
            goods = [(name, 1) for cell, name in MAP.things.items() if MAP.fog.get(cell) == group] + LANDS[group][
                'give'
            ]
        if goods:
            least = 0.8 if save in LANDS_FOR_SALE else 1.25  # the land itself comes for nothing
            yield Pack(where, save, row['Orvel ID'], row['Cost'], goods, least=least)


def from_offers():
    for row in rows('Offers'):
        where = 'offer ' + row['Uid']
        goods = [goods_of(row[c], where, target=True) for c in numbered(('Rewards_', 6)) if c in row]
        badge = promised(row['SaleDef_Type'], row['SaleDef_Value'])
        yield Pack(where, 'offerpack_' + row['Uid'], row['PayID'], cost_of(row['PayID'], where), goods, badge)


def from_daily_packs():
    for save, pack in CONFIG['daily_pack'].items():
        badge = struct.unpack('f', struct.pack('f', pack['value']))[0]  # as exact as the game reads it
        yield Pack('daily_pack ' + save, save, pack['payID'], pack['price'], all_goods(pack['items'][0], save), badge)


def from_energy_shop():
    for area in REMOTE['Shop_Energy_Pack'].values():
        for save, pack in area['packs'].items():
            yield Pack('Shop_Energy_Pack ' + save, save, pack['payID'], pack['price'], all_goods(pack['items'], save))
            term(pack['title'], save)
            ok(save.startswith('payenergy'), save, 'would not be counted: its name must begin with payenergy')


def from_pack_shop():
    for key, pack in REMOTE['pack_shop'].items():
        where, cells = 'pack_shop ' + key, [text.split(',') for text in pack['items']]
        is_right = all(len(cell) == 3 for cell in cells) and len(cells) <= 4
        if not ok(is_right, where, 'wants one to four name,kind,count'):
            continue
        term(pack['name'], where)
        for cell in cells:
            picture(cell[0], where)
        goods = [goods_of(f'{kind if kind in CURRENCIES else name},{count}', key) for name, kind, count in cells]
        yield Pack(where, 'remoteconfig_packshop_' + pack['payID'], pack['payID'], pack['price'], goods)


def packs_of_sale(key):
    """name -> pack, of a sale that goes on for some days"""
    return {name: pack for part in REMOTE[key] for name, pack in part.items()}


def from_sales():
    for key, save in (('christmas_pack', 'Christmas_Event_Pack_'), ('halloweensale_pack', 'HalloweenEvent_Box_')):
        for name, pack in packs_of_sale(key).items():
            discount = pack['discount']
            badge = 1 + float(discount.strip('%')) / 100 if '%' in discount else float(discount)
            goods, gift = all_goods(pack['items'], key), all_goods(pack.get('free_items', {}), key)
            yield Pack(f'{key} {name}', save + name, pack['PayID'], pack['price'], goods, badge, gift)


def from_gifts_for_newcomers():
    packs = REMOTE['DuzarUdir_Pack']
    three, limit, big = packs['ThreeDays_Pack'], packs['Limit_Pack'], packs['BigEnergy_Pack']
    goods = [one for day in three['packs'].values() for one in all_goods(day['items'], 'ThreeDays_Pack')]
    yield Pack('new-player gift', three['Pack_id'], three['payID'], three['price'], goods, three['value'])
    common, extra = (all_goods(limit['packs'][key]['items'], 'Limit_Pack') for key in ('Pack_Common', 'Pack_Other'))
    ok(len(extra) == limit['Limit'], 'Limit_Pack', 'one extra for each purchase')
    ok(len(common) <= 3, 'Limit_Pack', 'four common rewards would hide the extras')
    values = [total([one]) for one in extra]
    ok(values == sorted(values), 'Limit_Pack', 'extras must rise')
    yield Pack('limit gift', limit['Pack_id'], limit['payID'], limit['price'], common + extra[:1], limit['value'])
    goods = all_goods(big['packs'], 'BigEnergy_Pack')
    ok(len(goods) == 2, 'BigEnergy_Pack', 'its panel shows two')
    yield Pack('big energy gift', big['Pack_id'], big['payID'], big['price'], goods, big['value'])


def from_passes():
    energy, growth, tasks = REMOTE['energypass_reward'], CONFIG['scorepass_reward'], REMOTE['activity_task_pass']
    goods = [goods_of(row['item'], 'energypass_reward') for row in energy['rewards']]
    yield Pack('energy pass', energy['Pack_id'], energy['payid'], cost_of(energy['payid'], 'energy pass'), goods)
    goods = [goods_of(row['gold'], 'scorepass_reward') for row in growth['rewards']]
    cost = CATALOGUE['scorepass_reward']['Cost']
    yield Pack('growth pass', 'scorepass_reward', growth['payid'], cost, goods, float(growth['text_1'].strip('x')))
    goods = [one for level in tasks['pass'].values() if level['is_pay'] for one in gifts(level['rewards'], 'task pass')]
    yield Pack('activity_task_pass', 'task_pass', tasks['pay_id'], cost_of(tasks['pay_id'], 'task pass'), goods)


def from_single_offers():
    pig, holiday, days = REMOTE['piggy_bank'], REMOTE['Holiday_Pack'], REMOTE['Value3DayPack2']
    yield Pack('piggy_bank', 'piggybank_Def', pig['payID'], pig['price'], [('energy', pig['energy'])])
    goods = all_goods(holiday['items'], 'Holiday_Pack')
    yield Pack(
        'Holiday_Pack', holiday['Pack_id'], holiday['PayID'], holiday['price'], goods, float(holiday['discount'])
    )
    goods = [one for key in ('items1', 'items2', 'items3') for one in all_goods(days[key], key)]
    yield Pack('Value3DayPack2', 'super_3day_pack', days['payID'], days['price'], goods)
    for i, card in enumerate(REMOTE['activity_cyclegift3']['packages']):
        if card['type'] == 'pay':
            where = f'cycle gift card {i}'
            yield Pack(
                where,
                f'CycleGift_card{i}',
                card['pay_id'],
                cost_of(card['pay_id'], where),
                gifts(card['rewards'], 'cycle gift'),
            )
    last = load('neighbours/config/ENPC_Goals_Pack.json')['pay']
    where = 'last goal of a neighbour'
    yield Pack(
        where, 'NpcFinallyGoal', last['pay_id'], cost_of(last['pay_id'], where), gifts(last['rewards'], 'last goal')
    )


def from_events():
    paths = glob.glob('cloud/configs_[en]*/event_*.json', root_dir=ROOT) + ['events/config/event_tiger_v2.json']
    for path in paths:
        doc, first = load(path), '' if path.startswith('cloud') else ', the first time'
        for key in ('event_pack', 'event_pack2'):
            if key not in doc:
                continue
            pack, where = doc[key], f'{doc["id"]} {key}{first}'
            picture(pack['icon'], where)
            term(pack['title'], where)
            term(pack['description'], where)
            ok((pack['Duration'] > 0) == (key == 'event_pack2'), where, 'only the second pack has a duration')
            goods = [goods_of(f'{row["item"]},{row["num"]}', where) for row in pack['items']]
            save, badge = f'offer_{doc["id"]}_{pack["payID"]}{first}', promised(
                pack['SaleDef_Type'], pack['SaleDef_Value']
            )
            yield Pack(where, save, pack['payID'], cost_of(pack['payID'], where), goods, badge)


def from_balloons():
    for i, balloon in enumerate(CONFIG['Balloon_Pack']['packages']):
        where, kind = f'balloon {i} {balloon["type"]}', balloon['type']
        rewards = [{**row, 'name': row['name'].replace('AutoEnergy', 'energy')} for row in balloon['rewards']]
        cost = cost_of(balloon['pay_id'], where)
        yield Pack(where, f'FloatingBalloon_{kind}{i}', balloon['pay_id'], cost, gifts(rewards, 'balloon'), 1.75)


def from_energy_chests():
    for kind, save in (('valuepack', 'mapchest_countdown'), ('optionalpack', 'mapchest_choosechest')):
        for key, pack in CONFIG['chest_energyplot'][kind].items():
            where = f'chest_energyplot {kind} {key}'
            options = all_goods(pack.get('optional_items', {}), where)
            least = sorted(options, key=lambda one: total([one]))[:3]  # whatever the buyer picks
            goods = all_goods(pack['items'], where) + least
            yield Pack(where, f'{save}_{key}', pack['PayID'], pack['price'], goods, pack.get('value'))
            ok('value' in pack or 'text' in pack, where, 'needs a badge or a tip')
            if 'text' in pack:
                term(pack['text'].split(',')[0], where)
                ok(pack['text'].count(',') == 1, where, 'text is term,argument')
            count = len(pack['items'])
            fits = count <= 5 if kind == 'valuepack' else 1 <= count <= 2 and len(options) >= 3
            ok(fits, where, 'does not fit its panel: five items at most, or one or two with three to choose from')


def from_home_packs():
    """An item may name a group of the server's values, of which one is drawn."""
    for key in ('homepack_1', 'homepack_new', 'homepack_gem', 'daily1_1', 'daily2_1'):
        pack = REMOTE[key]
        for i, texts in enumerate(pack['items']):
            goods = []
            for text in texts.values():
                name, _, count = text.partition(',')
                goods.append(goods_of(f'{REMOTE[name][0] if name in REMOTE else name},{count}', key))
            yield Pack(f'{key} {i}', f'{key}{i}' if i else key, pack['payID'], pack['price'], goods)


def from_messages():
    for message in MESSAGES:
        kind, asked = read_message(message)
        if kind == 'inappmessage' and asked.get('type') == 'iap':
            where = 'message ' + message['id']
            goods = goods_of_message(asked, where)
            yield Pack(where, 'iam_' + asked['itemid'], asked['payid'], cost_of(asked['payid'], where), goods)


def read_message(message):
    """its kind, and what it asks for; some keep that among the server's values"""
    kind, _, pairs = message['action'].partition('://')[2].partition('?')
    asked = dict(pair.split('=', 1) for pair in pairs.split('&'))
    if 'config_key' in asked:
        pairs = REMOTE.get(asked['config_key'], '?a=b').partition('?')[2]
        asked = {'config_key': asked['config_key'], **dict(pair.split('=', 1) for pair in pairs.split('&'))}
    return kind, asked


def goods_of_message(asked, where):
    texts = [text.replace(':', ',') for text in asked.get('rewards', '').split(',') if text]
    return [
        (REMOTE[text.split(',')[0]][0], int(text.split(',')[1])) if text.startswith('group_') else goods_of(text, where)
        for text in texts
    ]


SELLERS = (
    from_catalogue,
    from_offers,
    from_daily_packs,
    from_energy_shop,
    from_pack_shop,
    from_sales,
    from_gifts_for_newcomers,
    from_passes,
    from_single_offers,
    from_events,
    from_balloons,
    from_energy_chests,
    from_home_packs,
    from_messages,
)


def find_packs():
    """of all sellers; one with broken content says so, and the others are still looked at"""
    packs = []
    for seller in SELLERS:
        attempt(seller.__name__, lambda: packs.extend(seller()))
    return packs
