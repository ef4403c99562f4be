#include "slots/strategies/StrategyController.h"

#include "runtime/types/Types.h"
#include "slots/config/JsonReader.h"

namespace ZodaDerira2 {

namespace {

// Returns the names in a value that is either a single string or a list of strings.
Words NamesIn(const JsonValue& value) {
    Words names;
    if (const auto* name = value.TryAs<std::string>()) names.push_back(*name);
    if (const auto* list = value.TryAs<JsonArray>())
        for (const JsonValue& item : *list)
            if (const auto* name = item.TryAs<std::string>()) names.push_back(*name);
    return names;
}

void LogFault(const AViewStrategy& strategy, std::string_view key, const std::string& fault) {
    if (IsIgnored(strategy.GetType(), key)) return;
    QzLogger::LogWarning("Slots", "{0}.{1}: {2}", strategy.Owner().Name, key, fault);
}

// Sets the reference at `at` to an object. If `at` is a list of references, appends the object.
void LinkObject(void* at, const Storage& storage, Object& target) {
    if (storage.ref) return storage.ref->set(at, &target);
    if (!storage.elements || !storage.elements->first || !storage.elements->element->ref)
        throw InvalidCastException("It takes no objects.");
    const size_t count = storage.elements->count(at);
    storage.resize(at, count + 1);
    auto* const last = static_cast<std::byte*>(storage.elements->first(at)) + count * storage.elements->element->size;
    storage.elements->element->ref->set(last, &target);
}

void LinkObject(AViewStrategy& strategy, std::string_view key, Object& target) {
    try {
        const Place place(strategy);
        const auto [field, property] = FindMember(strategy.GetType(), key);
        if (field) return LinkObject(const_cast<void*>(field->AddressIn(place)), *field->storage, target);
        if (!property) return LogFault(strategy, key, "There is no such key.");
        SetProperty(place, *property, [&](void* at) {
            const Storage& storage = *property->setter->parameters.back().storage;
            storage.write(at, property->Read(place));
            LinkObject(at, storage, target);
        });
    } catch (const Exception& e) {
        LogFault(strategy, key, e.Message());
    }
}

} // namespace

StageStrategies StrategyController::Process(const StageConfig& stage, SceneObject& node) {
    StageStrategies made;
    std::vector<Ref<AViewStrategy>> strategies;
    std::vector<Ref<SceneObject>> objects;
    for (const auto& [name, config] : stage.Strategies) {
        const Ref<AViewStrategy> strategy = Make(name, config);
        if (!strategy) continue;
        objects.push_back(New<SceneObject>());
        objects.back()->Name = name;
        objects.back()->Add(strategy);
        LinkTags(*strategy, config.Tags);
        ReadMetaData(*strategy, config.MetaData);
        made.Add(name, strategy.Get());
        strategies.push_back(strategy);
    }
    for (const auto& [name, strategy] : made) LinkStrategies(*strategy, stage.Strategies.At(name).Strategies, made);
    for (const auto& object : objects) object->SetParent(&node); // this calls Created()
    _latest = made;
    for (const auto& strategy : strategies) strategy->FinalizeStrategy();
    return made;
}

AViewStrategy* StrategyController::Find(std::string_view name) const {
    const auto* strategy = _latest.Find(name);
    return strategy ? strategy->Get() : nullptr;
}

Ref<AViewStrategy> StrategyController::Make(const std::string& name, const StrategyConfig& config) {
    const Type* type = Types::Find("ZodaDerira2.Strategies." + config.Type);
    if (!type || type->IsAbstract() || !type->IsA(TypeOf<AViewStrategy>())) {
        QzLogger::LogWarning("Slots", "{0}: there is no strategy {1}, or no list of types has it.", name, config.Type);
        return {};
    }
    return Make(*type);
}

Ref<AViewStrategy> StrategyController::Make(const Type& type) const {
    const auto strategy = type.New().As<Ref<AViewStrategy>>();
    strategy->_game = RefTo(&_game);
    strategy->_events = EventsGroup(_game.Events);
    return strategy;
}

void StrategyController::ReadMetaData(AViewStrategy& strategy, const JsonObject& metaData) const {
    for (const auto& [key, value] : metaData) try {
            if (!JsonReader().ReadMember(Place(strategy), key, value) && !value.IsNull())
                LogFault(strategy, key, "There is no such key.");
        } catch (const Exception& e) {
            LogFault(strategy, key, MessageWithPlace(e));
        }
}

void StrategyController::LinkTags(AViewStrategy& strategy, const JsonObject& tags) {
    for (const auto& [key, value] : tags)
        for (const std::string& tag : NamesIn(value))
            if (SceneObject* object = _game.Tags.Get(tag))
                LinkObject(strategy, key, *object);
            else
                _missingTags.push_back({tag, &strategy, key});
}

void StrategyController::LinkStrategies(AViewStrategy& strategy, const JsonObject& links, const StageStrategies& all) {
    for (const auto& [key, value] : links)
        for (const std::string& name : NamesIn(value))
            if (const auto* linked = all.Find(name))
                LinkObject(strategy, key, **linked);
            else
                LogFault(strategy, key, "The stage has no strategy " + name + ".");
}

void StrategyController::LogMissingTags(const SceneObject* node) {
    for (MissingTag& missing : _missingTags)
        if (missing.strategy && (!node || missing.strategy->Owner().Parent() == node) &&
            !std::exchange(missing.isLogged, true))
            LogFault(*missing.strategy, missing.key, "No object has the tag " + missing.tag + " yet.");
}

void StrategyController::LinkTaggedObjects(const SceneObject& made) {
    for (TagComponent* tag : made.GetAllBelow<TagComponent>()) {
        std::erase_if(_missingTags, [&](const MissingTag& missing) {
            if (missing.tag != tag->Tag) return !missing.strategy;
            if (missing.strategy) LinkObject(*missing.strategy, missing.key, tag->Owner());
            return true;
        });
    }
}

} // namespace ZodaDerira2
