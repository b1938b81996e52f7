#pragma once
#include "definitions/RewardItem.h"
#include "engine/Json.h"

// The one reader for lists of goods, in all the forms in which sheets, documents and messages write them:
//     "gems,100;CH_NPC,2,Zoo"   "gems:100,CH_NPC:2"   "mail,:gems,100,mail;CH_NPC,2,mail"
//     ["gems,100"]   {"first": "gems,100"}   [{"name": "CH_NPC", "num": 2, "target": "Zoo"}]
// A text may hold such a document, too. What has no name, or a count below 1, is passed over.
std::vector<RewardItem> ReadGoods(const Json& list);
// Those that stand in members of their own: "reward1" to "reward3". A name may stand for a thing that is drawn now, see
// ComplexDefinition. One without a count is passed over, too, and told in the log with the name of who reads it.
std::vector<RewardItem> DrawGoods(const Json& row, const std::string& member, const std::string& reader);
// The third of these forms, with where they come from, if anybody wants to know.
std::string WriteGoods(const std::vector<RewardItem>& goods, const std::string& source = {});

// ---- Nothing uses it yet
// The last of these forms; null for none.
Json WriteGoodsList(const std::optional<std::vector<RewardItem>>& goods, const std::string& source = {});
