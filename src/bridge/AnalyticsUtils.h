#pragma once
#include "bridge/TarvoSdkBase.h"

// Reports to the analytics of the device's services.
class AnalyticsUtils {
public:
    // What an event tells, in the order in which it is told.
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    // "level,5,item,a-b,": without what is empty.
    static std::string ConvertKeyValueData(const Pairs& pairs);
    static void TrackEvent(std::string_view type, const Pairs& pairs);
    // Each for one goal that players work at: how far they get, and what they pay for it.
    static void TrackMainLine(const std::string& label, int value) { Sdk().TrackMainLine(label, value); }
    static void TrackActivityStart(const std::string& label, const std::string& catalog) {
        Sdk().TrackActivityStart(label, catalog);
    }
    static void TrackActivityStep(const std::string& label, int step) { Sdk().TrackActivityStep(label, step); }
    static void TrackActivityEnd(const std::string& label) { Sdk().TrackActivityEnd(label); }
    static void TrackActivityEvent(const std::string& label, const std::string& catalog, float value, bool iap) {
        if (!iap || value > 0) Sdk().TrackActivityEvent(label, catalog, value, iap);
    }

    // ---- Nothing uses it yet
    static void EarnVirtualCurrency(const std::string& currency, const std::string& item, int value, int current) {
        Sdk().EarnVirtualCurrency(currency, item, value, current);
    }

private:
    static TarvoSdk& Sdk() { return TarvoSdk::Instance(); }
};
