#pragma once
#include "definitions/RewardItem.h"
#include "engine/Json.h"

// A letter in another form than those of the letter box; nothing uses it yet.
struct MailData {
    std::string type = "default";
    std::int64_t id = 0, record_time = 0, expired_time = 0;
    bool is_read = false, is_delete = false;
    std::string subtype, title, content, link;
    bool received = false;
    std::vector<RewardItem> gift;
    std::string para1, para2;

    // Numbers and flags may be texts. What isn't there, or can't be read, stays as it is in a new one.
    static MailData Read(const Json& mail);
    Json ToJson() const;
};
