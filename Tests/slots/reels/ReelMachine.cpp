#include "slots/reels/ReelMachine.h"

#include "core/config/Merge.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Testing {

static constexpr int32_t cCells = 5;
static constexpr float cCellSize = 100;

static JsonValue MakeStage(int32_t reelCount) {
    JsonObject strategies{
        {"Network", JsonObject{{"Type", "NetworkAdapter"}}},
        {"Symbols",
         JsonObject{{"Type", "SlotSymbolConfiguration"}, {"Tags", JsonObject{{"SlotSymbolTemplate", "Looks"}}}}},
        {"Turning", JsonObject{{"Type", "ReelSpinConfiguration"},
                               {"MetaData", JsonObject{{"BeginningSpinTime", 0.2},
                                                       {"MiddleSpinTime", 0.05},
                                                       {"EndingSpinTime", 0.2},
                                                       {"EndingDelayTime", 0.1}}}}},
    };
    JsonArray reels, strip;
    for (int32_t reel = 0; reel < reelCount; ++reel) {
        const std::string number = std::to_string(reel);
        JsonArray cells;
        for (int32_t cell = 0; cell < cCells; ++cell) {
            const std::string place = number + std::to_string(cell);
            strategies.Set("Symbol" + place, JsonObject{{"Type", "SlotSymbolStrategy"},
                                                        {"Tags", JsonObject{{"SlotSymbolObject", "Cell" + place}}},
                                                        {"Strategies", JsonObject{{"ConfigurationData", "Symbols"}}}});
            cells.Add("Symbol" + place);
        }
        strategies.Set("Spin" + number, JsonObject{{"Type", "ReelSpinStrategy"},
                                                   {"Strategies", JsonObject{{"ConfigurationData", "Turning"}}}});
        strategies.Set("Reel" + number, JsonObject{{"Type", "SlotReelStrategy"},
                                                   {"Strategies", JsonObject{{"ReelSpinStrategy", "Spin" + number},
                                                                             {"SlotSymbolStrategies", cells}}}});
        reels.Add("Reel" + number);
        strip.Add("A,B,C,D,E");
    }
    strategies.Set("Reels", JsonObject{{"Type", "ReelSetStrategy"},
                                       {"Strategies", JsonObject{{"SlotReelStrategies", reels}}},
                                       {"MetaData", JsonObject{{"ReelStopSoundNames", "Clack"}}}});
    return JsonObject{{"Strategies", strategies},
                      {"MetaData", JsonObject{{"EntryState", "Begin"},
                                              {"ReelStrips", JsonObject{{"Strips", JsonObject{{"Reels", strip}}}}}}},
                      {"States", JsonValue::Parse(R"({
            "Begin": {"EnterSequence": ["wait Reels Init", "wait Reels InitializationComplete"],
                      "Transition": {"OnSpin": "Spin"}},
            "Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin"],
                     "Transition": {"OnSpin": "Spin"}}})")}};
}

static Ref<SceneObject> MakeObject(const std::string& name, SceneObject* parent, const std::string& tag = {}) {
    const auto made = New<SceneObject>();
    made->Name = name;
    if (!tag.empty()) made->Add<TagComponent>().Tag = tag;
    made->SetParent(parent);
    return made;
}

static Ref<SceneObject> MakeArt(int32_t reelCount) {
    static constexpr Color cColors[] = {
        {0.9f, 0.3f, 0.3f}, {0.3f, 0.7f, 0.3f}, {0.3f, 0.4f, 0.9f}, {0.9f, 0.7f, 0.2f}, {0.6f, 0.3f, 0.8f}};
    const auto art = MakeObject("Art", nullptr);
    art->Add<Canvas>()._ordersByDepth = true;
    const auto looks = MakeObject("Looks", art.Get(), "Looks");
    looks->Place.position = {5000, 0}; // off-screen, because only the copies in the cells should be visible
    for (size_t i = 0; i < std::size(cColors); ++i) {
        const auto look = MakeObject(std::string(1, static_cast<char>('A' + i)), looks.Get());
        look->Place.size = {90, 90};
        auto& disc = look->Add<Image>();
        disc._color = cColors[i];
        disc._radius = 45;
        const auto letter = MakeObject("Letter", look.Get());
        letter->Add<Label>()._text = look->Name;
    }
    for (int32_t reel = 0; reel < reelCount; ++reel)
        for (int32_t cell = 0; cell < cCells; ++cell) {
            const std::string name = "Cell" + std::to_string(reel) + std::to_string(cell);
            const auto made = MakeObject(name, art.Get(), name);
            made->Place.position = {cCellSize * static_cast<float>(reel - 1), cCellSize * static_cast<float>(2 - cell)};
        }
    return art;
}

ReelMachine::ReelMachine(const std::string& changes, int32_t reels)
    : SlotStage(JsonValue(JsonObject{
                              {"GameData", JsonObject{{"EndpointKey", "Test"}, {"NumberOfPaylines", 10}}},
                              {"Models", JsonValue::Parse(
                                             R"({"ModelStrategies": ["SpinMetaDataModelStrategy", "SpinModelStrategy",
                                                                 "PaylineModelStrategy"]})")},
                              {"Stages",
                               JsonObject{{"Entry", Config::MergeValue(MakeStage(reels), JsonValue::Parse(changes))}}}})
                    .ToJson(),
                [reels](SlotStage& stage) {
                    MakeArt(reels)->SetParent(stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
                    stage.Host->Replies.Add("test/state", R"({"SymbolsAtIndexPosition": ["A", "B", "C", "D", "E"],
                        "ValidPaylineWagers": [1, 2, 5], "ReelsBySymbolIndex": [[0, 1, 2], [1, 2, 3], [2, 3, 4]]})");
                }) {
    const auto listen = [&](EventName event, const std::string& note) {
        Api.RegisterEvent(event, [this, note](const Value& data) {
            _events += note;
            if (data.Is<int32_t>()) _events += std::to_string(data.As<int32_t>());
            if (data.Is<Strategies::SlotReelStrategy>())
                _events += std::to_string(data.As<Ref<Strategies::SlotReelStrategy>>()->ReelIndex);
            if (data.Is<std::vector<int32_t>>())
                for (const int32_t part : data.As<std::vector<int32_t>>()) _events += std::to_string(part);
            if (data.Is<SoundEventData>()) _events += data.As<SoundEventData>().SoundName;
            _events += ' ';
        });
    };
    listen(ArtEvent::BEGIN_SPIN, "begin");
    listen(ArtEvent::REEL_STARTED, "start");
    listen(ArtEvent::MID_SPIN, "mid");
    listen(ArtEvent::REEL_STOPPING, "stopping");
    listen(ArtEvent::SYMBOL_LANDED, "land");
    listen(CoreEvents::REEL_STOPPED, "stop");
    listen(ArtEvent::END_SPIN, "end");
    listen(CoreEvents::SOUND_EVENT, "sound");
    listen(CoreEvents::NETWORK_REQUEST_FAILED, "failed");
}

std::string ReelMachine::Window() const {
    std::string shown;
    for (const auto& reel : Reels().SlotReelStrategies) {
        if (!shown.empty()) shown += ' ';
        for (const auto* symbol : reel->VisibleSymbols()) shown += symbol->CurrentSymbolName;
    }
    return shown;
}

} // namespace ZodaDerira2::Testing
