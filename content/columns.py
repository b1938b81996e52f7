"""The sheets that the game reads: their columns by the kind of their cells, and what a row is known by. columns.md
tells what they mean.

A line is a kind and its columns; "Piece1-6" stands for Piece1 to Piece6. The kinds stand in check.py."""
import re

GOALS = '''
    text Goal ID|DialogId|FrontGoal|Unlock|FogCleared|PieceUnlocked|PieceNotUnlocked|Object Target Prefab Name
    action Objective Type
    whole Count|CountMin|CountMax|PlayerLevel|TutorialStep
    item Reward1-3
    term Key - Text|Key - Dec|Key - Help
    picture Icon Prefab'''
COLUMNS = {
    'Object_Definitions_Pellimar': '''
        text Prefab|Destroyed VFX|On Tap: Particles|On Tap: Audio|Template|SFX Unique Appear
        event On Created: Custom Function|On Destroyed: Custom Function
        picture Icon|On Tap: StepTo
        whole Code|iLvl|W|H|Chain Order|Sell Value|Event Sell Value|HP|Dupe Cost|Delay|MK_A_EXP|Score|Strength
        number ZPush|On Tap: Recharge Every N Seconds|Dupe Chance
        term Key - Name|Key - Chain
        mark Prediscovered?|Saves|Can Drag|Can Select|Off-Grid|On Tap: Die|Can Collect|Collect VFX|IsIcon|Can Remove|Is Unique?|ZooFeed|Uses Dynamic Strength
        list Categories
        rarity Rarity
        drop On Tap: Create|On Tap: ExtraItem
        range On Tap: Creation Count|On Tap: Num Taps|On Tap: Limit|On Tap: ExtraRange
        tap On Tap: Custom Script
        thing On Tap: Obstacle|Delay_FinishTo
        item StepReward|SpawnResources|CreateRewards1-2|UnlockBonus|MistRewards
        price ExchangePrice''',
    'Combos_Pellimar': '''
        thing Match Input Item|Default Output''',
    'LootTables': '''
        text Loot Table Name|tag
        drop Default Item|Item 1-5
        number Chance 1-5''',
    'Obstacles': '''
        text Uid
        whole Index|Delay|PieceAmount
        price Price
        item StepRewards
        range ProductionAmount|CharactersAmount|HoldersAmount|HolidayPiecesAmount|EventnpcAmount
        number ProSTChest
        drop ChestId
        weight Piece1-6''',
    'Orders': '''
        thing Prefab
        whole Delay
        term Key_Name
        list Season
        item Prices1-3|Rewards1-3''',
    'Main_Fogs': '''
        text Goal ID|Fog Group|Objective Type|Unlock|Start|Quest
        whole Level|Count
        thing Piece
        items Reward''',
    'Zoo_Fogs': '''
        text Goal ID|Fog Group|Objective Type|Unlock|Start
        whole Level
        items Reward''',
    'Main_Mists': '''
        text UID
        cell Position
        whole MistMana''',
    'PiecesMaking': '''
        text Uid
        whole Index|Delay|PieceAmount
        price Price
        item StepRewards|Creature1-2
        weight Piece1-11''',
    'PiecesMine': '''
        text Uid
        whole Index|Delay|Loop|Size
        price Price
        range StepPiecesRange
        item StepCurrencyRewards
        weight StepPiecesRewards1-5|LastPiecesRewards1-2''',
    'PiecesSpawn': '''
        text Uid
        whole Index
        weight SpawnPieces1-3''',
    'Chests': '''
        text Uid
        whole Index|PieceAmount|Score
        range ProductionAmount|ResourcesAmount|CharactersAmount
        cell EventnpcAmount
        weight PieceWeights1-10''',
    'Zoo_Box': '''
        thing Uid
        range CommonAmount|RareAmount|LegendaryAmount''',
    'Zoo_Level': '''
        whole Index|ZooExperience|Rewards_Coins|Rewards_Crystals''',
    'Branch': '''
        whole Branch|Sort
        term Key - Chain
        text Level''',
    'Lv': '''
        whole Index|Experience|EnergyCap|Rewards_Coins|Rewards_Crystals|Rewards_Energy
        weight Orders1-5|Piece1-2|Resources1-2''',
    'Goals_Main': GOALS,
    'Goals_Eventnpc': GOALS,
    'Goals_Daily': '''
        text Goal ID|Group
        category Object Target Category
        action Objective Type
        whole Count|PlayerLevel
        item Reward1
        term Key - Dec
        picture Icon Prefab''',
    'Dialogs': '''
        text Id
        lesson Lesson
        talk Then
        whole Rest
        emotion Emotion_1-6
        speaker LeftInner|RightInner|LeftOuter|RightOuter|CharacterId_1-6
        term Message_1-6''',
    'People': '''
        text Name|Colour
        term Key - Name
        picture Figure''',
    'Outfits': '''
        thing Prefab|NPC
        picture Dialog|Own Dialog|Profile|Own Profile|Icon|Own Icon''',
    'Market': '''
        tab TabType
        text GameFieldType|Bundle
        whole Slot|UnlockLevel|Capacity
        range Amount
        drop Prefab
        price Price
        draw RandomType
        mark IsPermanent
        picture Icon
        term Name|Description''',
    'Lottery': '''
        text Uid
        item Reward
        mark IsMain
        number Weights_1-4
        whole Counter''',
    'Profile': '''
        whole Index
        picture Icon_Name
        unlock Unlock_Type
        thing Unlock_Prefab''',
    'BattlePass': '''
        whole Level|Count|FreeItemCount|BattlePassItemCount
        action Objective Type
        text FreeType|BattlePassType
        category Object Target Category
        term Key - Text
        drop FreeItem|BattlePassItem
        picture Icon Prefab''',
    'Levels': '''
        text Level ID|Level Loot Prefix
        whole Ver|Event Type
        mark Is a Home Area|Test?|Starts Visible
        number Start X|Start Y|Zoom 16x9|Zoom 4x3
        drop Wind Loot
        span Wind Loot Speed Range|Wind Loot Spawn Delay Range Seconds|Wind Loot Wave Delay Range Seconds
        range Wind Loot Count per Wave Range''',
    'Catalog_Gems': '''
        whole Amount|Subscription Days|Bundle Item 1-4 Count
        text Orvel ID|Save ID|AppleID|GooglePlayID|Analytics Name|Name|Value Sticker Multiple|Tag
        number Cost
        picture Icon Prefab
        mark Limite to One?|Currency Pack?
        term Key - Sizzle
        drop Bundle Item 1-4''',
    'Offers': '''
        text Uid|PayID|Field|GooglePlayID|AppleID|OriginalPrice|SaleDef_Type|Conditions_Name_1-4|Conditions_Target_1-4
        whole Limit|Duration
        number SaleDef_Value
        picture OfferIcon|Hero
        term Key - Name|Key - Main
        bundle Rewards_1-6''',
}


def columns(text):
    """name of the column -> kind of its cells"""
    kinds = {}
    for line in text.strip().split('\n'):
        kind, names = line.split(maxsplit=1)
        for name in names.strip().split('|'):
            numbered = re.fullmatch(r'(.*?)(\d+)-(\d+)(.*)', name)
            if numbered:
                before, first, last, behind = numbered.groups()
                kinds.update({f'{before}{i}{behind}': kind for i in range(int(first), int(last) + 1)})
            else:
                kinds[name] = kind
    return kinds


SHEETS = {name: columns(text) for name, text in COLUMNS.items()}

# What no two rows may share; of the sheets that aren't here it is Uid together with Index.
KEYS = {
    'Object_Definitions_Pellimar': 'Prefab',
    'Combos_Pellimar': 'Match Input Item',
    'LootTables': 'Loot Table Name',
    'Orders': 'Prefab',
    'Main_Fogs': 'Goal ID',
    'Zoo_Fogs': 'Goal ID',
    'Main_Mists': 'UID',
    'Goals_Main': 'Goal ID',
    'Goals_Eventnpc': 'Goal ID',
    'Goals_Daily': 'Goal ID',
    'Zoo_Box': 'Uid',
    'Zoo_Level': 'Index',
    'Branch': 'Key - Chain',
    'Lv': 'Index',
    'Dialogs': 'Id',
    'People': 'Name',
    'Outfits': 'Prefab',
    'Lottery': 'Uid',
    'Profile': 'Index',
    'BattlePass': 'Level',
    'Levels': 'Level ID',
    'Catalog_Gems': 'Save ID',
    'Offers': 'Uid',
}
