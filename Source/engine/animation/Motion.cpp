#include "engine/animation/Motion.h"

#include "engine/scene/MethodCall.h"

#include <cmath>

namespace Qz::Engine {

namespace {

template<class N> void BlendNumber(void* at, const void* from, const void* to, float t) {
    const double a = *static_cast<const N*>(from), b = *static_cast<const N*>(to), blend = a + (b - a) * t;
    *static_cast<N*>(at) = static_cast<N>(std::is_integral_v<N> ? std::round(blend) : blend);
}

bool IsSmooth(const Storage& storage) {
    const Type& type = *storage.type;
    return storage.hold == Hold::InPlace &&
           (&type == &TypeOf<float>() || &type == &TypeOf<double>() || &type == &TypeOf<int32_t>() ||
            (type.Kind() == TypeKind::Record &&
             std::ranges::all_of(type.Fields(), [](const Field& field) { return IsSmooth(*field.storage); })));
}

void Blend(const Type& type, void* at, const void* from, const void* to, float t) {
    if (&type == &TypeOf<float>()) return BlendNumber<float>(at, from, to, t);
    if (&type == &TypeOf<double>()) return BlendNumber<double>(at, from, to, t);
    if (&type == &TypeOf<int32_t>()) return BlendNumber<int32_t>(at, from, to, t);
    for (const Field& field : type.Fields())
        Blend(field.GetType(), static_cast<std::byte*>(at) + field.offset,
              static_cast<const std::byte*>(from) + field.offset, static_cast<const std::byte*>(to) + field.offset, t);
}

// Resolves the path of a field, such as "place.position.y", starting from the type `owner`.
void FindField(MotionField& found, const Type& owner, std::string_view path) {
    const Type* type = &owner;
    for (size_t start = 0; start <= path.size();) {
        const size_t end = std::min(path.find('.', start), path.size());
        const std::string name(path.substr(start, end - start));
        const Field* field = type->FindField(name);
        if (!field) throw KeyNotFoundException(type->FullName() + " has no field " + name + ".");
        if (found.field)
            found.offset += field->offset;
        else
            found.field = field;
        found.storage = field->storage;
        type = &field->GetType();
        start = end + 1;
    }
}

Value ReadValue(const Storage& storage, const JsonValue& json, FieldReader& reader) {
    std::vector<std::max_align_t> scratch(storage.size / sizeof(std::max_align_t) + 1);
    storage.construct(scratch.data());
    const std::unique_ptr<void, void (*)(void*) noexcept> cleanup(scratch.data(), storage.destroy);
    reader.Read(scratch.data(), storage, json);
    return storage.read(scratch.data());
}

MotionField ReadField(const JsonValue& node, FieldReader& reader) {
    MotionField field;
    const std::string* target = node["target"].TryAs<std::string>();
    const size_t colon = target ? target->find(':') : std::string::npos;
    if (target) field.object = target->substr(0, colon);
    if (colon != std::string::npos) field.component = &FindComponentType(target->substr(colon + 1));
    const auto& path = node["field"].As<std::string>();
    At(path, [&] {
        FindField(field, field.component ? *field.component : TypeOf<SceneObject>(), path);
        field.isSmooth = IsSmooth(*field.storage);
        const JsonArray& keys = node["keys"].As<JsonArray>();
        if (keys.IsEmpty()) throw FormatException("A field without keys doesn't move.");
        for (size_t i = 0; i < keys.Count(); ++i)
            At("[" + std::to_string(i) + "]", [&] {
                const JsonArray& key = keys[i].As<JsonArray>();
                MotionKey& made = field.keys.emplace_back();
                reader.Read(&made.time, StorageOf<float>::cStorage, key[0]);
                made.value = ReadValue(*field.storage, key[1], reader);
                if (key.Count() > 2) reader.Read(&made.ease, StorageOf<Ease>::cStorage, key[2]);
                if (i > 0 && made.time < field.keys[i - 1].time) throw FormatException("The keys aren't in order.");
            });
    });
    return field;
}

MotionCall ReadCall(const JsonArray& node, FieldReader& reader) {
    MotionCall call{.method = node[1].As<std::string>()};
    reader.Read(&call.time, StorageOf<float>::cStorage, node[0]);
    if (node.Count() > 2) reader.Read(&call.arguments, StorageOf<std::vector<Value>>::cStorage, node[2]);
    if (node.Count() > 3) call.object = node[3].As<std::string>();
    return call;
}

SceneObject* FindObject(SceneObject& root, const std::string& path) { return path.empty() ? &root : root.Find(path); }

} // namespace

EngineObject* MotionField::FindTarget(SceneObject& root) const {
    SceneObject* found = FindObject(root, object);
    return found && component ? static_cast<EngineObject*>(found->Get(*component)) : found;
}

static void* AddressOf(const MotionField& moving, const EngineObject& target) {
    return static_cast<std::byte*>(const_cast<void*>(moving.field->AddressIn(target))) + moving.offset;
}

Value MotionField::Read(const EngineObject& target) const { return storage->read(AddressOf(*this, target)); }

void MotionField::Show(EngineObject& target, float time, const Value* from, float share) const {
    void* at = AddressOf(*this, target);
    const auto next = std::ranges::upper_bound(keys, time, {}, &MotionKey::time);
    const MotionKey& before = next == keys.begin() ? *next : next[-1];
    if (next != keys.begin() && next != keys.end() && isSmooth) {
        const float t = (time - before.time) / (next->time - before.time);
        Blend(*storage->type, at, ValueView(before.value).Address(), ValueView(next->value).Address(),
              static_cast<float>(Core::Math::Ease::Interpolate(next->ease, t)));
    } else {
        storage->write(at, before.value);
    }
    if (from && share < 1 && isSmooth) Blend(*storage->type, at, ValueView(*from).Address(), at, share);
    target.FieldsChanged();
}

float Motion::Length() const {
    float length = 0;
    for (const MotionField& field : fields) length = std::max(length, field.keys.back().time);
    for (const MotionCall& call : calls) length = std::max(length, call.time);
    return length;
}

Motion Motion::Read(const JsonValue& node, FieldReader& reader) {
    Motion motion;
    if (const auto* fields = node["fields"].TryAs<JsonArray>())
        for (const JsonValue& field : *fields) At("/", [&] { motion.fields.push_back(ReadField(field, reader)); });
    if (const auto* calls = node["calls"].TryAs<JsonArray>())
        for (const JsonValue& call : *calls)
            At("/calls", [&] { motion.calls.push_back(ReadCall(call.As<JsonArray>(), reader)); });
    std::ranges::stable_sort(motion.calls, {}, &MotionCall::time);
    return motion;
}

PlayingMotion::PlayingMotion(const Motion& motion, SceneObject& root) : _motion(&motion), _root(&root) {
    for (const MotionField& field : motion.fields) _targets.emplace_back(field.FindTarget(root));
}

void PlayingMotion::StoreStartValues() {
    _start.resize(_targets.size());
    for (size_t i = 0; i < _targets.size(); ++i)
        if (const EngineObject* target = _targets[i].Get()) _start[i] = _motion->fields[i].Read(*target);
}

void PlayingMotion::Show(float time, float share) const {
    for (size_t i = 0; i < _targets.size(); ++i)
        if (EngineObject* target = _targets[i].Get())
            _motion->fields[i].Show(*target, time, _start.empty() ? nullptr : &_start[i], share);
}

void PlayingMotion::MakeCalls(float after, float until, bool includesAfter,
                              const std::function<bool()>& shouldContinue) const {
    const Motion& motion = *_motion;
    const Handle<SceneObject> root = _root;
    for (const MotionCall& call : motion.calls) {
        if (call.time > until + cTimeTolerance || !shouldContinue() || !root) return;
        if (call.time <= after + (includesAfter ? -cTimeTolerance : cTimeTolerance)) continue;
        if (SceneObject* target = FindObject(*root, call.object)) CallMethod(*target, call.method, call.arguments);
    }
}

} // namespace Qz::Engine
