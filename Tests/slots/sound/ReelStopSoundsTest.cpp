#include "slots/sound/ReelStopSounds.h"
#include "core/config/Merge.h"
#include "engine/scene/MethodCall.h"
#include "slots/reels/ReelMachine.h"
#include "slots/sound/PlaySoundEventFromAnimator.h"

namespace ZodaDerira2::Testing {
namespace {

// A slot machine with five reels. Each reel that stops with enough matching symbols plays the next stop sound: "Hit1",
// "Hit2" or "Hit3". `Heard` lists the sounds and their stereo positions, such as "<-0.5>".
struct SoundMachine : ReelMachine {
    static std::string Changes(const std::string& changes) {
        return Config::MergeValue(JsonValue::Parse(R"({"Strategies": {
            "Reels": {"Strategies": {"ReelStopSoundStrategies": "Hopes"}},
            "Rung1": {"Type": "ReelStopSoundConfiguration", "MetaData": {"SoundName": "Hit1",
                      "ValidIndices": [0, 1, 2, 3, 4], "FireCustomEvent": "Hot1"}},
            "Rung2": {"Type": "ReelStopSoundConfiguration", "MetaData": {"SoundName": "Hit2",
                      "ValidIndices": [2, 3, 4], "MinimumSymbolCount": 1.5, "FireCustomEvent": "Hot2"}},
            "Rung3": {"Type": "ReelStopSoundConfiguration", "MetaData": {"SoundName": "Hit3",
                      "ValidIndices": [3, 4], "MinimumSymbolCount": 2, "FireCustomEvent": "Hot3"}},
            "Hopes": {"Type": "ReelStopSoundStrategy",
                      "MetaData": {"SymbolName": "A", "CombinedSymbolsList": ["E", "C"]},
                      "Strategies": {"SoundConfigurations": ["Rung1", "Rung2", "Rung3"]}},
            "Pan": {"Type": "ReelIndexSoundPanStrategy", "Strategies": {"ReelSetStrategy": "Reels"}}}})"),
                                  JsonValue::Parse(changes))
            .ToJson();
    }

    explicit SoundMachine(const std::string& changes = "{}") : ReelMachine(Changes(changes), 5) {
        Host->Replies["test/state"] = R"({"SymbolsAtIndexPosition": ["A", "B", "C", "D", "E"],
            "ValidPaylineWagers": [1],
            "ReelsBySymbolIndex": [[1, 1, 1], [1, 1, 1], [1, 1, 1], [1, 1, 1], [1, 1, 1]]})";
        Api.RegisterEvent(CoreEvents::SOUND_EVENT, [this](const Value& data) {
            const auto sound = data.As<SoundEventData>();
            const bool isPan = sound.Handler == SoundEventHandler::PanStereo;
            Heard += isPan ? Format("<{0}> ", sound.PanValue) : sound.SoundName + " ";
        });
        for (const char* event : {"Hot1", "Hot2", "Hot3"})
            Api.RegisterEvent(event, [this, event](const Value& reel) {
                CustomEvents += event + (" " + std::to_string(reel.As<int32_t>())) + " ";
            });
        Play(0.3);
    }

    // Spins the reels until they stop at ABB AAD BAD EEC AAE. Returns the sounds.
    std::string Spin() {
        Host->Replies["test/spin"] =
            R"({"ReelsBySymbolIndex": [[0, 1, 1], [0, 0, 3], [1, 0, 3], [4, 4, 2], [0, 0, 4]]})";
        Heard.clear(), CustomEvents.clear();
        Send("OnSpin");
        Play(4);
        return Heard;
    }

    std::string Heard, CustomEvents;
};

TEST(ReelStopSoundsTest, EachReelWithEnoughSymbolsPlaysTheNextSound) {
    SoundMachine machine;
    for (int spin = 0; spin < 2; ++spin) {
        EXPECT_EQ(machine.Spin(), "Hit1 Clack Clack Hit2 Hit3 ");
        EXPECT_EQ(machine.CustomEvents, "Hot1 0 Hot3 4 "); // symbols in CombinedSymbolsList cause no custom event
    }
    machine.Call("Hopes Disable");
    EXPECT_EQ(machine.Spin(), "Clack Clack Clack Clack Clack ");
    machine.Call("Hopes Enable");
    EXPECT_EQ(machine.Spin(), "Hit1 Clack Clack Hit2 Hit3 ");
}

TEST(ReelStopSoundsTest, StrategiesDifferInTheSymbolsTheyCount) {
    struct Case {
        const char *strategy, *heard, *customEvents;
    };
    for (const Case& c : {
             Case{R"("Type": "MultiSymbolReelStopSoundStrategy", "MetaData": {"SymbolNames": ["B", "D"]})",
                  "Hit1 Clack Hit2 Clack Clack ", "Hot1 0 Hot2 2 "},
             Case{R"("Type": "BrisvaneReelStopSoundStrategy")", "Hit1 Hit2 Clack Hit3 Clack ", ""},
             Case{R"("Type": "ReelStopSoundWithAnimationStrategy")", "Hit1 Clack Clack Clack Hit2 ", "Hot1 0 Hot2 4 "},
             Case{R"("Type": "MultiSlotsReelStopSoundStrategy")", "Clack Clack Clack Clack Clack ",
                  ""}, // counts no symbols without playfields
         }) {
        SCOPED_TRACE(c.strategy);
        SoundMachine machine(std::string(R"({"Strategies": {"Hopes": {)") + c.strategy + "}}}");
        EXPECT_EQ(machine.Spin(), c.heard);
        EXPECT_EQ(machine.CustomEvents, c.customEvents);
    }
}

TEST(ReelStopSoundsTest, SymbolsWithAStopSoundSendAnEvent) {
    SoundMachine machine(R"({"Strategies": {"Hopes": {"Type": "ReelStopSymbolAnimationAndSoundStrategy",
                                                      "MetaData": {"DispatchArtEvents": true}}}})");
    std::string landed;
    machine.Api.RegisterEvent(ArtEvent::SYMBOL_LANDED_TRIGGERED, [&](const Value& data) {
        for (const int32_t part : data.As<std::vector<int32_t>>()) landed += std::to_string(part);
        landed += ' ';
    });
    machine.Spin();
    EXPECT_EQ(landed, "00 40 41 "); // reels 1 and 2 also have an A, but play the usual sound
}

TEST(ReelStopSoundsTest, StopSoundsArePannedToTheirReel) {
    SoundMachine machine;
    machine.Call("Pan Init");
    EXPECT_EQ(machine.Spin(), "Hit1 Clack Clack Hit2 Hit3 ");
    machine.Call("Pan TurnPanningOn");
    EXPECT_EQ(machine.Spin(), "<-1> Hit1 <-0.5> Clack <0> Clack <0.5> Hit2 <1> Hit3 <0> ");
}

TEST(ReelStopSoundsTest, AnimationClipsPlaySoundsByKey) {
    SoundMachine machine;
    const auto door = machine.ReadTemplate(R"({"name": "Door", "components": [{"type": "PlaySoundEventFromAnimator",
        "_entriesForDictionary": [{"Key": "Creak", "EventData": {"SoundName": "DoorCreak", "Volume": 0.8}}]}]})");
    const auto placed = door->Instantiate(&machine.Api.Owner());
    for (const char* key : {"Creak", "Slam"}) // "Slam" is an unknown key and only logged
        CallMethod(*placed, "PlayEventByName", {Value(std::string(key))});
    EXPECT_EQ(machine.Heard, "DoorCreak ");
}

} // namespace
} // namespace ZodaDerira2::Testing
