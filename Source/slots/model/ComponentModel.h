#pragma once
// Turns the host's replies into models (AModelStrategy.h), and keeps the latest of each.
//
//     game.Models.Configure(game.Configuration.Models);
//     game.Models.Receive(reply, "v1/fruit/spin", sentAt);
//     if (const auto spin = game.Models.Get<SpinModelStrategy>()) …           // or by another alias: Get<…>("BonusSpin")
//     if (game.Models.IsTriggered("FreeSpins")) …
//
// The lines of a configuration, "_" standing for an empty word:
//     ModelStrategies   SpinModelStrategy Primary/Spin BonusSpin      class, path in the reply, alias
//     Triggers          FreeSpins Primary/FS 1-9                      key, path, wanted value
//     Overrides         SpinModelStrategy ReelIndex RI                class, member, key that it is read from
//     Translations      BonusSpin RespinModelStrategy                 alias, class of the model that is made from it
#include "runtime/json/JsonValue.h"
#include "slots/config/GameConfiguration.h"
#include "slots/config/JsonReader.h"
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2 {

enum class eDataRecievedResponse : int32_t { eNoDataRecievedClear, eNoDataRecievedLeave, eDataRecieved };
void Describe(DescriptionOf<eDataRecievedResponse>& type);

// The model that a reply contained for one alias. The event "ReceivedStrategies" passes all of these by alias, before
// they are processed.
struct RecievedStrategy {
    static void Describe(DescriptionOf<RecievedStrategy>& type);
    Ref<AModelStrategy> modelStrategy;
    eDataRecievedResponse dataResponse = eDataRecievedResponse::eNoDataRecievedLeave; // what happens to the current one
    std::string modelKey;                                                             // the alias
};

class ComponentModel {
public:
    explicit ComponentModel(SlotGame& game) : _game(game) {}

    void Configure(const ModelConfig& config); // replaces the earlier configuration
    // Has the same effect as a line of "ModelStrategies". Strategies add their own models this way.
    void AddModel(const std::string& name, const std::string& path = {}, const std::string& alias = {});

    // A reply may be an envelope with its content under "TqnResponse". Throws if a member has the wrong type. In that
    // case, the models stay as they were, except that those with IsClearedByReplies() are gone.
    void Receive(const JsonObject& reply, std::string_view endpoint, DateTime requestTime);
    // Processes the last reply that has been received, and from then on each reply when it is received.
    void BeginProcessing();

    Ref<AModelStrategy> Find(std::string_view alias) const;
    template<class T> Ref<T> Get(std::string_view alias = {}) const {
        return Find(alias.empty() ? TypeOf<T>().Name() : alias).template As<T>();
    }
    std::vector<const Type*> Types() const;

    bool IsTriggered(std::string_view key) const;
    bool IsAnyTriggered() const;

private:
    struct Path {
        bool operator==(const Path&) const = default;
        std::vector<std::string> names;
    };
    struct Container {
        const Type* type;
        std::vector<Path> paths;
        Ref<AModelStrategy> current;
        std::string translation; // the alias of the model that TranslateData() makes from this one
    };
    struct Trigger {
        std::string key;
        Path path;
        std::optional<std::string> value;
        bool isTriggered = false;
    };
    using ReceivedModels = Dictionary<std::string, RecievedStrategy>;

    RecievedStrategy Read(const Type& type, const JsonObject& members, DateTime requestTime) const;
    void Process(const JsonObject& response, const ReceivedModels& received);
    void MakeCurrent(const std::string& alias, const Ref<AModelStrategy>& model);

    SlotGame& _game;
    Dictionary<std::string, Container> _containers; // by alias
    std::vector<Trigger> _triggers;
    JsonReader _reader;
    bool _isProcessing = false;
    std::optional<std::pair<JsonObject, ReceivedModels>> _waiting;
};

} // namespace ZodaDerira2
