#include "slots/model/ComponentModel.h"

#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"
#include "slots/game/SlotGame.h"
#include "slots/model/JsonPlace.h"
#include "slots/model/Triggers.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(eDataRecievedResponse, eNoDataRecievedClear, eNoDataRecievedLeave, eDataRecieved)
QZ_RECORD(RecievedStrategy, modelStrategy, dataResponse, modelKey)

namespace {

// The words of a configuration line. "_" stands for an empty word.
struct ConfigurationLine {
    explicit ConfigurationLine(const std::string& text) : words(Split(text, ' ')) {}
    std::string operator[](size_t at) const {
        return at >= words.size() || words[at] == "_" ? std::string() : std::string(words[at]);
    }
    std::vector<std::string_view> words;
};

std::vector<std::string> PathOf(const std::string& text) {
    if (text.empty()) return {};
    const auto names = Split(text, '/');
    return {names.begin(), names.end()};
}

// Returns whether a model has a number or flag that isn't optional. Every reply counts as containing such a model.
bool HasPlainMember(const Type* type) {
    for (; type; type = type->Base())
        for (const Field& field : type->Fields())
            if (field.storage->hold == Hold::InPlace && field.storage->isTrivial) return true;
    return false;
}

} // namespace

void ComponentModel::Configure(const ModelConfig& config) {
    _containers.Clear();
    _triggers.clear();
    _reader.Overrides.clear();
    for (const std::string& entry : config.ModelStrategies) {
        const ConfigurationLine line(entry);
        // The fourth word names another component. Lines that have one are skipped, because only this component
        // receives replies.
        if (line[3].empty()) AddModel(line[0], line[1], line[2]);
    }
    for (const std::string& entry : config.Triggers) {
        const ConfigurationLine line(entry);
        _triggers.push_back({.key = line[0], .path = {PathOf(line[1].empty() ? line[0] : line[1])}});
        if (line.words.size() > 2) _triggers.back().value = line.words[2];
    }
    for (const std::string& entry : config.Overrides) {
        const ConfigurationLine line(entry);
        const Type* type = Types::Find("ZodaDerira2.ModelStrategies." + line[0]);
        if (type && line.words.size() > 2) _reader.Overrides.push_back({type, line[1], line[2]});
    }
    for (const std::string& entry : config.Translations) {
        const ConfigurationLine line(entry);
        const Container* known = _containers.Find(line[0]);
        if (line.words.size() < 2 || !line[2].empty() || (known && !known->translation.empty())) continue;
        AddModel(line[1], "", "");
        if (Container* base = _containers.Find(line[0])) base->translation = line[1];
    }
}

void ComponentModel::AddModel(const std::string& name, const std::string& path, const std::string& alias) {
    const std::string& key = alias.empty() ? name : alias;
    if (!_containers.Contains(key)) {
        const Type* type = Types::Find("ZodaDerira2.ModelStrategies." + name);
        if (!type || !type->IsA(TypeOf<AModelStrategy>()))
            return QzLogger::LogWarning("Slots", "{0} has no model called {1}.", _game.Name, name);
        _containers.Add(key, {.type = type});
    }
    std::vector<Path>& paths = _containers.At(key).paths;
    const Path added{PathOf(path)};
    if (std::ranges::find(paths, added) == paths.end()) paths.push_back(added);
}

Ref<AModelStrategy> ComponentModel::Find(std::string_view alias) const {
    const Container* container = _containers.Find(alias);
    return container ? container->current : nullptr;
}

std::vector<const Type*> ComponentModel::Types() const {
    std::vector<const Type*> types;
    for (const auto& [alias, container] : _containers) types.push_back(container.type);
    return types;
}

void ComponentModel::Receive(const JsonObject& reply, std::string_view endpoint, DateTime requestTime) {
    const JsonObject* body = reply["TqnResponse"].TryAs<JsonObject>();
    JsonObject response = body ? *body : reply;
    const auto document = New<JsonPlace>(std::move(response)); // the machine's script may modify the reply
    _game.Events->DispatchEvent(CoreEvents::RESPONSE_BEGIN_DESERIALIZE, std::vector<Value>{endpoint, document});
    response = document->Get().As<JsonObject>();
    if (body && !reply["Common"].IsNull()) response.Set("Common", reply["Common"]);

    for (auto& [alias, container] : _containers)
        if (container.current && container.current->IsClearedByReplies())
            std::exchange(container.current, nullptr)->ClearData();

    ReceivedModels received;
    for (const auto& [alias, container] : _containers)
        for (const Path& path : container.paths) {
            const JsonObject* members = FindObject(response, path.names);
            if (!members) continue;
            RecievedStrategy read = Read(*container.type, *members, requestTime);
            read.modelKey = alias;
            const bool hasData = read.dataResponse == eDataRecievedResponse::eDataRecieved;
            if (hasData)
                received[alias] = read;
            else
                received.TryAdd(alias, read);
            if (hasData && !read.modelStrategy->IsReadFromLastPath()) break;
        }
    _game.Events->DispatchEvent("ReceivedStrategies", received);
    if (_isProcessing)
        Process(response, received);
    else
        _unprocessedReply = {std::move(response), std::move(received)};
}

RecievedStrategy ComponentModel::Read(const Type& type, const JsonObject& members, DateTime requestTime) const {
    const auto model = type.New().As<Ref<AModelStrategy>>();
    const size_t membersRead = _reader.Read(Place(*model), members);
    model->RequestTime = requestTime;
    model->_game = &_game;
    if (membersRead > 0 || HasPlainMember(&type)) return {model, eDataRecievedResponse::eDataRecieved};
    return {model, model->IsClearedByReplies() ? eDataRecievedResponse::eNoDataRecievedClear
                                               : eDataRecievedResponse::eNoDataRecievedLeave};
}

void ComponentModel::BeginProcessing() {
    const bool isFirst = !std::exchange(_isProcessing, true);
    if (const auto reply = std::exchange(_unprocessedReply, std::nullopt)) Process(reply->first, reply->second);
    if (isFirst) _game.Events->DispatchEvent(CoreEvents::MODEL_PROCESS_COMEPLETE);
}

void ComponentModel::Process(const JsonObject& response, const ReceivedModels& received) {
    _game.Events->DispatchEvent("ModelStrategies");
    for (const auto& [alias, read] : received) {
        const std::string translation = _containers.At(alias).translation;
        if (read.dataResponse == eDataRecievedResponse::eDataRecieved) {
            ProcessAndStore(alias, read.modelStrategy);
            const Ref<AModelStrategy> derived =
                _containers.Contains(translation) ? read.modelStrategy->TranslateData() : nullptr;
            if (!derived) continue;
            derived->_game = &_game;
            ProcessAndStore(translation, derived);
        } else if (read.dataResponse == eDataRecievedResponse::eNoDataRecievedClear) {
            for (const std::string& dropped : {alias, translation})
                if (Container* container = _containers.Find(dropped)) container->current = nullptr;
        }
    }
    for (Trigger& trigger : _triggers) trigger.isTriggered = IsTriggeredBy(response, trigger.path.names, trigger.value);
}

void ComponentModel::ProcessAndStore(const std::string& alias, const Ref<AModelStrategy>& model) {
    model->ProcessPreviousData(Find(alias));
    model->ProcessData(); // may add models, so the container is looked up afterwards
    _containers.At(alias).current = model;
}

bool ComponentModel::IsTriggered(std::string_view key) const {
    return std::ranges::any_of(_triggers, [&](const Trigger& t) { return t.key == key && t.isTriggered; });
}
bool ComponentModel::IsAnyTriggered() const { return std::ranges::any_of(_triggers, &Trigger::isTriggered); }

} // namespace ZodaDerira2
