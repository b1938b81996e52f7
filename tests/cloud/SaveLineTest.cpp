/*
 * Plays random histories of several devices that share one account and checks that no deed
 * vanishes unless a player gave it up. The deeds stand for the contents of a garden; the code
 * under test sees only the SaveLine, and the test compares the deeds to judge its decisions. A
 * device compares itself with the cloud, is allowed to send or gets a question, and then sends or
 * answers. MayReplace guards the cloud's side and ServerManager::Decide the device's side. A
 * second test checks MayReplace by a table.
 */
#include "bridge/SaveLine.h"
#include "cloud/ServerManager.h"
#include <random>
#include <set>

namespace {
using Cloud = ServerManager::Cloud;
using Next = ServerManager::Next;

// What was done in a garden, each deed with a number of its own.
struct Garden {
    std::set<int> deeds;
    SaveLine line;
    // Holds the line without the deeds, so MayReplace can't decide by what is in the garden.
    Json Document() const { return Json::Object{{SaveLine::Key, line.Write()}}; }
    bool Has(const std::set<int>& all) const { return std::ranges::includes(deeds, all); }
};
// Both sets must be sorted for this algorithm, which std::set ensures.
std::set<int> Without(const std::set<int>& all, const std::set<int>& gone) {
    std::set<int> left;
    std::ranges::set_difference(all, gone, std::inserter(left, left.end()));
    return left;
}

// Devices that play on one account, and everything that can happen between them and the cloud, in any order. Deeds are
// lost only where a player was shown them and gave them up.
class Account {
public:
    explicit Account(unsigned seed) : random(seed) {}

    // One random event on one random device. Afterwards each device must still have in memory what
    // it saved, except for deeds given up.
    void Happen() {
        Device& device = devices[Any(devices.size())];
        switch (Any(9)) {
        case 0:
        case 1:
            device.now.deeds.insert(++last);
            device.now.line.Play();
            break;
        case 2:
            device.saved = device.now;
            break;
        // Play since the last save is gone, and so are the leave to send and an open question: the
        // device has to compare again.
        case 3: // it is killed
            device.now = device.saved;
            device.canSend = false;
            device.other.reset();
            break;
        case 4:
            if (device.canSend) Send(device);
            break;
        case 5: // what was on its way comes late
            if (!late.empty()) {
                const std::size_t which = Any(late.size());
                Arrive(late[which]);
                late.erase(late.begin() + std::ptrdiff_t(which));
            }
            break;
        case 6:
        case 7:
            Compare(device);
            break;
        case 8:
            if (device.other) Answer(device, Any(2) == 0);
        }
        for (const Device& one : devices)
            EXPECT_TRUE(one.now.Has(Without(one.saved.deeds, givenUp))) << "what was saved stays";
    }

private:
    // now is the garden in memory, saved the one on the disk. canSend is granted by a comparison,
    // and other holds the online garden while the player is asked.
    struct Device {
        Garden now, saved;
        bool canSend = false;
        std::optional<Garden> other;
    };
    // The count must be at least 1, since count - 1 would wrap around at 0. That is why late is
    // checked for being empty first.
    std::size_t Any(std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(random); }

    bool Arrive(const Garden& garden) {
        if (cloud && !SaveLine::MayReplace(cloud->Document(), garden.Document())) return false;
        // MayReplace has agreed by the lines alone; here the deeds show whether that was right.
        if (cloud) EXPECT_TRUE(garden.Has(Without(cloud->deeds, givenUp))) << "nobody was asked";
        cloud = garden;
        return true;
    }
    void Send(Device& device) {
        device.now.line.Save(DateTime(2024, 5, 15 + int(Any(3)))); // by whatever clock
        device.saved = device.now;
        const Garden garden = device.now;
        // One in four stays on its way as a copy and may arrive after newer ones. The device keeps
        // its leave to send meanwhile.
        if (Any(4) == 0) return late.push_back(garden);
        const bool arrived = Arrive(garden), isHeard = Any(4) > 0;
        if (arrived && isHeard) device.now.line.Reached(garden.line.Id());
        // Refused or unheard, the device can't tell what lies online and must compare before it
        // sends again.
        if (!arrived || !isHeard) device.canSend = false;
    }
    void Compare(Device& device) {
        Cloud there = Cloud::Empty;
        if (cloud) there = device.now.line.Knows(cloud->line.Id()) ? Cloud::Known : Cloud::Other;
        device.other.reset();
        // A starting device that hasn't been touched and whose save the cloud's line already knows
        // has nothing of its own to lose, so it counts like an empty one.
        const bool isStarting = Any(2) == 0,
                   isInThere = device.now.line.IsUntouched() && cloud && cloud->line.Knows(device.now.line.Id());
        switch (ServerManager::Decide(there, device.now.deeds.empty() || (isStarting && isInThere), true)) {
        case Next::Save:
            device.canSend = true;
            if (cloud) device.now.line.Reached(cloud->line.Id());
            break;
        case Next::Take:
            EXPECT_TRUE(cloud->Has(Without(device.now.deeds, givenUp))) << "nobody was asked";
            device.now = device.saved = *cloud;
            break;
        case Next::Ask:
            device.canSend = false;
            device.other = cloud;
            break;
        case Next::Rest:
            ADD_FAILURE();
        }
    }
    void Answer(Device& device, bool takesOnline) {
        const Garden online = *std::exchange(device.other, {});
        const Garden& lost = takesOnline ? device.now : online;
        const Garden& kept = takesOnline ? online : device.now;
        // Must come before the assignments below: lost and kept refer to device.now and online,
        // and overwriting the garden would leave no difference to note.
        givenUp.merge(Without(lost.deeds, kept.deeds));
        if (takesOnline) {
            device.now = device.saved = online;
        } else {
            // The online save counts as known from here on, otherwise the cloud would refuse the
            // garden that the player chose.
            device.now.line.Replace(online.line.Id());
            device.canSend = true;
            Send(device);
        }
    }

    std::mt19937 random;
    std::array<Device, 3> devices;
    std::optional<Garden> cloud;
    std::vector<Garden> late;
    std::set<int> givenUp;
    int last = 0;
};

TEST(SaveLine, NoOrderOfEventsLosesWhatNobodyGaveUp) {
    // Stops at the first seed that fails and names it, so that this history can be played again.
    for (unsigned seed = 0; seed < 2000 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Account account(seed);
        for (int i = 0; i < 60; ++i) account.Happen();
    }
}

TEST(SaveLine, OnlyWhoKnowsASaveMayReplaceIt) {
    SaveLine first;
    first.Save(DateTime(2024, 5, 15));
    SaveLine next = first, other;
    // An earlier time must not matter, since next descends from first. The other one has the
    // latest time but never knew first, and is refused.
    next.Save(DateTime(2024, 5, 14)); // the clock was set back
    other.Save(DateTime(2024, 5, 16));
    const auto document = [](const SaveLine& line) { return Json(Json::Object{{SaveLine::Key, line.Write()}}); };
    struct Case {
        Json there, with;
        bool may;
    };
    // One document has no line, the other a line that can't be read. Neither may replace a
    // readable line, but either may be replaced.
    const Json nothing = Json::Object{{"lv", 3}}, damaged = Json::Object{{SaveLine::Key, "{\"saves"}};
    for (const Case& c : {Case{document(first), document(next), true},
                          {document(next), document(first), false},
                          {document(first), document(other), false},
                          {document(first), nothing, false},
                          {document(first), damaged, false},
                          {nothing, document(first), true},
                          {damaged, document(first), true},
                          {Json(), document(first), true}})
        EXPECT_EQ(SaveLine::MayReplace(c.there, c.with), c.may) << c.there.Write() << c.with.Write();
}
} // namespace
