#pragma once
#include "engine/Json.h"
#include "engine/Promise.h"
#include "engine/Registry.h"
#include <functional>

// Functions that the cloud runs for the game. TarvoSdk::CloudFunction calls one; who needs its answer enters what he
// does with it, under the function's name:
//     CloudFunctions::answers.Enter("admin-claim_cdk", [](const Json& answer) { ... });
class CloudFunctions {
public:
    // Tells what time it is, without anybody waiting for it.
    static constexpr std::string_view Time = "date";

    // Null when the function failed. Whatever said that the player has to wait is gone by then.
    inline static const Registry<std::function<void(const Json& answer)>> answers{"answers of cloud functions"};
    static void Install();

    // ---- Nothing uses it yet
    // For who calls one several times: each call gets its own answer, by a number. One without a number is for all that
    // wait for the function. Rejected with the error's text, and when nothing comes for half a minute.
    static Promise<Json> Call(const std::string& name, Json fields);
};
