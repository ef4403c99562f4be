#pragma once
// Converts the host's replies into models (see AModelStrategy.h) and keeps the latest instance of each model.
//
//     game.Models.Configure(game.Configuration.Models);
//     game.Models.Receive(reply, "v1/fruit/spin", sentAt);
//     if (const auto spin = game.Models.Get<SpinModelStrategy>()) …           // or by another alias: Get<…>("BonusSpin")
//     if (game.Models.IsTriggered("FreeSpins")) …
//
// Format of the configuration's lines, in which "_" stands for an empty word:
//     ModelStrategies   SpinModelStrategy Primary/Spin BonusSpin      class, path in the reply, alias
//     Triggers          FreeSpins Primary/FS 1-9                      key, path, expected value
//     Overrides         SpinModelStrategy ReelIndex RI                class, member, name of the member in the reply
//     Translations      BonusSpin RespinModelStrategy                 alias, class that its TranslateData() returns
#include "runtime/json/JsonValue.h"
#include "slots/config/GameConfiguration.h"
#include "slots/config/JsonReader.h"
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2 {

enum class eDataRecievedResponse : int32_t { eNoDataRecievedClear, eNoDataRecievedLeave, eDataRecieved };
void Describe(DescriptionOf<eDataRecievedResponse>& type);

// The model that was read from a reply for one alias. Before the models are processed, the event "ReceivedStrategies"
// is sent with all of them, keyed by alias.
struct RecievedStrategy {
    static void Describe(DescriptionOf<RecievedStrategy>& type);
    Ref<AModelStrategy> modelStrategy;
    eDataRecievedResponse dataResponse = eDataRecievedResponse::eNoDataRecievedLeave; // what happens to the old model
    std::string modelKey;                                                             // the alias
};

class ComponentModel {
public:
    explicit ComponentModel(SlotGame& game) : _game(game) {}

    void Configure(const ModelConfig& config); // replaces the previous configuration
    // Adds a model, like a line of "ModelStrategies" does. Strategies call this function to add their own models.
    void AddModel(const std::string& name, const std::string& path = {}, const std::string& alias = {});

    // Reads the models from a reply, whose content may be wrapped in "TqnResponse". Throws if a member has the wrong
    // type. In that case, models with IsClearedByReplies() are dropped, and all others stay unchanged.
    void Receive(const JsonObject& reply, std::string_view endpoint, DateTime requestTime);
    // Processes the last received reply, if any. From then on, replies are processed as soon as they are received.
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
        std::string translation; // alias of the model that TranslateData() creates from this one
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
    void ProcessAndStore(const std::string& alias, const Ref<AModelStrategy>& model);

    SlotGame& _game;
    Dictionary<std::string, Container> _containers; // by alias
    std::vector<Trigger> _triggers;
    JsonReader _reader;
    bool _isProcessing = false;
    std::optional<std::pair<JsonObject, ReceivedModels>> _unprocessedReply;
};

} // namespace ZodaDerira2
