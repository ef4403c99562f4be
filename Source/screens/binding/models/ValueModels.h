#pragma once
// Models of enumerators, vectors, ids and links. Unlike the models in PrimitiveModel.h, they notify listeners of each
// Set, even if the value is unchanged.
//
//     Own<EnumModel<ConnectionPresentationState>> State{ConnectionPresentationState::Init};
//     State->Set("Connected");                      // by name, by number, or as an enumerator
//     Own<Vector3Model> Rotation{0, 90, 0};
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "game/ProtoLink.h"
#include "screens/binding/models/PrimitiveModel.h"
#include "simulation/SimInstanceID.h"

namespace Brackwen::Client {

// Base class of all EnumModels, independent of the enumeration.
class AnyEnumModel : public ModelBase, public ITypelessModelSetter {
public:
    static void Describe(DescriptionOf<AnyEnumModel>& type);

    // If the enumeration has no such value, a warning is logged and the model doesn't change.
    void Set(int32_t val);
    void Set(const std::string& name);
    void SetUntyped(const Value& val) override; // a number or a name

protected:
    explicit AnyEnumModel(const Type& enumeration, int64_t value) : _enumeration(enumeration), _value(value) {}
    void SetValue(int64_t value) {
        _value = value;
        OnPropertyChanged();
    }

    const Type& _enumeration;
    int64_t _value;
};

template<class T> class EnumModel final : public AnyEnumModel {
public:
    explicit EnumModel(T value = {}) : AnyEnumModel(TypeOf<T>(), static_cast<int64_t>(value)) {}
    static void Describe(DescriptionOf<EnumModel>& type) { type.template Base<AnyEnumModel>(); }

    T Value() const noexcept { return static_cast<T>(_value); }
    using AnyEnumModel::Set;
    void Set(T val) { SetValue(static_cast<int64_t>(val)); }
    void SetUntyped(const Qz::Value& val) override {
        if (val.Is<T>())
            Set(val.As<T>());
        else
            AnyEnumModel::SetUntyped(val);
    }
};

// Bind to the whole vector. The keys "X", "Y" and "Z" always return the values with which the model was created.
class Vector2Model : public NamedModelCollection {
public:
    explicit Vector2Model(float x = 0, float y = 0) : Vector2Model(Vector2<float>(x, y)) {}
    explicit Vector2Model(const Vector2<float>& vector);
    static void Describe(DescriptionOf<Vector2Model>& type);

    void Set(float x, float y) { Set(Vector2<float>(x, y)); }
    void Set(const Vector2<float>& vector);
    Vector2<float> Value() const { return {X->Value(), Y->Value()}; }

    Ref<FloatModel> X, Y;
};

class Vector3Model : public NamedModelCollection {
public:
    explicit Vector3Model(float x = 0, float y = 0, float z = 0) : Vector3Model(Vector3<float>(x, y, z)) {}
    explicit Vector3Model(const Vector3<float>& vector);
    static void Describe(DescriptionOf<Vector3Model>& type);

    void Set(float x, float y, float z) { Set(Vector3<float>(x, y, z)); }
    void Set(const Vector3<float>& vector);
    Vector3<float> Value() const { return {X->Value(), Y->Value(), Z->Value()}; }

    Ref<FloatModel> X, Y, Z;
};

class SimIdModel : public ModelBase {
public:
    explicit SimIdModel(SimInstanceID id = {}) : _id(std::move(id)) {}
    static void Describe(DescriptionOf<SimIdModel>& type);

    const SimInstanceID& Value() const noexcept { return _id; }
    void Set(SimInstanceID id) {
        _id = std::move(id);
        OnPropertyChanged();
    }

private:
    SimInstanceID _id;
};

// The target of a content link, and whether the player met its requirement when the model was created.
class LinkModel final : public NamedModelCollection {
public:
    using Context = Express::ContextOf<ISimContext<MetaSimulation>>;

    LinkModel(const Ref<ProtoLink>& proto, const Context& context);
    static void Describe(DescriptionOf<LinkModel>& type);

    Own<StringModel> URI;
    Own<BoolModel> Requirement;
};

} // namespace Brackwen::Client
