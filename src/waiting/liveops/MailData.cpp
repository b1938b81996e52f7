/*
 * Turns a letter into JSON and back by one table of names and fields. Members hands each pair to a
 * visitor: that of Read finds the name and lets the Take for the field's type convert the value,
 * that of ToJson stores what Written makes of it. A new field therefore needs one line in the
 * table, and overloads if its type is new.
 */
#include "waiting/liveops/MailData.h"
#include "definitions/ReadGoods.h"
#include "foundation/Convert.h"

namespace {
// Each member once, in the order in which they are written.
template <class Mail, class Visit> void Members(Mail& mail, Visit visit) {
    visit("type", mail.type);
    visit("id", mail.id);
    visit("record_time", mail.record_time);
    visit("expired_time", mail.expired_time);
    visit("is_read", mail.is_read);
    visit("is_delete", mail.is_delete);
    visit("subtype", mail.subtype);
    visit("title", mail.title);
    visit("content", mail.content);
    visit("link", mail.link);
    visit("received", mail.received);
    visit("gift", mail.gift);
    visit("para1", mail.para1);
    visit("para2", mail.para2);
}

void Take(const Json& value, std::string& to) {
    to = value.ToText();
}
void Take(const Json& value, std::int64_t& to) {
    // Text that is no whole number becomes 0.
    to = Text::ToWhole<std::int64_t>(value.ToText()).value_or(0);
}
void Take(const Json& value, bool& to) {
    to = Text::SameLetters(value.ToText(), "true");
}
// Here a thing without a count is none.
void Take(const Json& value, std::vector<RewardItem>& to) {
    Json list = value;
    // The gift may also be a text that holds the list as JSON, which is parsed first.
    if (value.IsText()) ConvertExtensions::TryDeserializeObject(value.ToText(), list);
    for (const Json& entry : list.Items())
        if (entry.Find("name") && !entry["num"].IsNull())
            for (RewardItem& item : ReadGoods(entry)) to.push_back(std::move(item));
}

Json Written(const std::vector<RewardItem>& gift) {
    Json::List list;
    for (const RewardItem& item : gift) {
        Json entry = Json::Object{{"name", item.PrefabName}, {"num", item.Num}};
        // The target is written only where there is one.
        if (item.Target) entry.Set("target", EnumNames<RewardTargetType>::Of(*item.Target));
        list.push_back(std::move(entry));
    }
    return list;
}
// For the fields that Json takes as they are. The gift goes to the overload above, which wins over
// a template.
template <class T> Json Written(const T& value) {
    return value;
}
} // namespace

MailData MailData::Read(const Json& mail) {
    MailData read;
    Members(read, [&](const char* name, auto& to) {
        // A name that isn't there leaves the default, such as "default" for the type.
        if (const Json* value = mail.Find(name)) Take(*value, to);
    });
    return read;
}
Json MailData::ToJson() const {
    Json mail{Json::Object()};
    Members(*this, [&](const char* name, const auto& value) { mail.Set(name, Written(value)); });
    return mail;
}
