#pragma once
// Models of single values.
//
//     Own<IntModel> Coins{5};                  // also BoolModel, LongModel, FloatModel, StringModel
//     Coins->Set(6);                           // notifies listeners if the value has changed
//     Coins->Value(), Coins->AsString();       // 6, "6"
//     Coins->SetUntyped("7");                  // accepts all convertible values: strings, numbers, stat values
//
// All of these models can be read as strings and bools, and all except StringModel as numbers. If a value can't be
// converted to the model's type, a message is logged and the model doesn't change. The action "Set" sets the value to
// its parameter. Numbers are parsed and formatted in the device's number format.
#include "core/numbers/FixedPointNumber.h"
#include "screens/binding/ModelBase.h"

namespace Brackwen::Client {

class ITypelessModelSetter {
public:
    virtual ~ITypelessModelSetter() = default;
    virtual void SetUntyped(const Value& val) = 0;
};

class PrimitiveModel : public ModelBase, public ITypelessModelSetter {
public:
    static void Describe(DescriptionOf<PrimitiveModel>& type);

    // Accepts an int32_t, float, string, bool, fixed-point number or clamped stat value. For a stat value, uses the
    // current number.
    void SetUntyped(const Qz::Value& val) override;

    virtual Qz::Value AsObject() const = 0;
    virtual std::string AsString() const;
    virtual float AsFloat() const;
    virtual int32_t AsInt() const;
    virtual int64_t AsLong() const;
    virtual bool AsBool() const;

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

protected:
    virtual void SetFromText(const std::string& text);
    virtual void SetFromInt(int32_t number);
    virtual void SetFromFloat(float number);
    virtual void SetFromBool(bool flag);
};

template<class T> class PrimitiveModelOf : public PrimitiveModel {
public:
    static void Describe(DescriptionOf<PrimitiveModelOf>& type) { type.template Base<PrimitiveModel>(); }

    const T& Value() const noexcept { return _value; }
    Qz::Value AsObject() const override { return _value; }

    // Returns false, without notifying listeners, if the value is unchanged.
    bool Set(T value) {
        if (AreEqual(_value, value)) return false;
        _value = std::move(value);
        OnPropertyChanged();
        return true;
    }

protected:
    explicit PrimitiveModelOf(T value) : _value(std::move(value)) {}

    T _value;
};

class BoolModel : public PrimitiveModelOf<bool> {
public:
    explicit BoolModel(bool value = false) : PrimitiveModelOf(value) {}
    static void Describe(DescriptionOf<BoolModel>& type);
    Ref<BoolModel> CloneToSameType() const { return New<BoolModel>(_value); }

    std::string AsString() const override;
    float AsFloat() const override { return _value ? 1.0f : 0.0f; }
    int32_t AsInt() const override { return _value ? 1 : 0; }
    bool AsBool() const override { return _value; }

protected:
    void SetFromText(const std::string& text) override;
    void SetFromBool(bool flag) override { Set(flag); }
};

template<class T> class NumberModel : public PrimitiveModelOf<T> {
public:
    static void Describe(DescriptionOf<NumberModel>& type) { type.template Base<PrimitiveModelOf<T>>(); }

    std::string AsString() const override;
    float AsFloat() const override { return static_cast<float>(this->_value); }
    int32_t AsInt() const override; // truncates floats towards zero, and larger integers to their low bits
    int64_t AsLong() const override;
    bool AsBool() const override;

protected:
    using PrimitiveModelOf<T>::PrimitiveModelOf;
    void SetFromText(const std::string& text) override;
    void SetFromInt(int32_t number) override { this->Set(static_cast<T>(number)); }
    void SetFromFloat(float number) override;
    void SetFromBool(bool flag) override { this->Set(static_cast<T>(flag)); }
};

class IntModel : public NumberModel<int32_t> {
public:
    explicit IntModel(int32_t value = 0) : NumberModel(value) {}
    static void Describe(DescriptionOf<IntModel>& type);
    Ref<IntModel> CloneToSameType() const { return New<IntModel>(_value); }
};

class LongModel : public NumberModel<int64_t> {
public:
    explicit LongModel(int64_t value = 0) : NumberModel(value) {}
    static void Describe(DescriptionOf<LongModel>& type);
    Ref<LongModel> CloneToSameType() const { return New<LongModel>(_value); }
};

class FloatModel : public NumberModel<float> {
public:
    static constexpr float EPSILON = 1e-10f; // AsBool() is false for absolute values up to this limit

    explicit FloatModel(float value = 0) : NumberModel(value) {}
    static void Describe(DescriptionOf<FloatModel>& type);
    Ref<FloatModel> CloneToSameType() const { return New<FloatModel>(_value); }
};

class StringModel : public PrimitiveModelOf<std::string> {
public:
    explicit StringModel(std::string value = {}) : PrimitiveModelOf(std::move(value)) {}
    static void Describe(DescriptionOf<StringModel>& type);

    std::string AsString() const override { return _value; }
    bool AsBool() const override { return !_value.empty(); }

protected:
    void SetFromText(const std::string& text) override { Set(text); }
    void SetFromInt(int32_t number) override;
    void SetFromFloat(float number) override;
    void SetFromBool(bool flag) override;
};

// A value of any type. Each SetValue notifies listeners, even if the value is unchanged.
class ObjectModel : public PrimitiveModel {
public:
    explicit ObjectModel(Qz::Value value = {}) : _value(std::move(value)) {}
    static void Describe(DescriptionOf<ObjectModel>& type);

    const Qz::Value& Get() const noexcept { return _value; }
    Qz::Value AsObject() const override { return _value; }
    void SetValue(Qz::Value value);
    void SetUntyped(const Qz::Value& val) override { SetValue(val); }

private:
    Qz::Value _value;
};

} // namespace Brackwen::Client
