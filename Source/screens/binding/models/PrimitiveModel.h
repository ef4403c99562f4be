#pragma once
// Models of single values.
//
//     Own<IntModel> Coins{5};                  // also BoolModel, LongModel, FloatModel, StringModel
//     Coins->Set(6);                           // tells the screen if the value has changed
//     Coins->Value(), Coins->AsString();       // 6, "6"
//     Coins->SetUntyped("7");                  // from anything convertible: strings, numbers, stat values
//
// Each can be read as a string, a number and a bool, so that the screen can show any of them without knowing its type.
// A value that can't be converted to the model's type is logged and changes nothing. A button with the action "Set"
// sends a value to them. Numbers are read and written in the device's number format.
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

    // An int32_t, a float, a string, a bool, a fixed-point number, or the current number of a clamped stat value.
    void SetUntyped(const Qz::Value& val) override;

    virtual Qz::Value AsObject() const = 0;
    virtual std::string AsString() const;
    virtual float AsFloat() const;
    virtual int32_t AsInt() const;
    virtual int64_t AsLong() const;
    virtual bool AsBool() const;

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

protected:
    virtual void TakeText(const std::string& text);
    virtual void TakeInt(int32_t number);
    virtual void TakeFloat(float number);
    virtual void TakeBool(bool flag);
};

template<class T> class PrimitiveModelOf : public PrimitiveModel {
public:
    static void Describe(DescriptionOf<PrimitiveModelOf>& type) { type.template Base<PrimitiveModel>(); }

    const T& Value() const noexcept { return _value; }
    Qz::Value AsObject() const override { return _value; }

    // Returns false, and calls no listeners, if it holds an equal value.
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
    void TakeText(const std::string& text) override;
    void TakeBool(bool flag) override { Set(flag); }
};

template<class T> class NumberModel : public PrimitiveModelOf<T> {
public:
    static void Describe(DescriptionOf<NumberModel>& type) { type.template Base<PrimitiveModelOf<T>>(); }

    std::string AsString() const override;
    float AsFloat() const override { return static_cast<float>(this->_value); }
    int32_t AsInt() const override; // rounds towards zero; keeps the low bits of a larger integer
    int64_t AsLong() const override;
    bool AsBool() const override;

protected:
    using PrimitiveModelOf<T>::PrimitiveModelOf;
    void TakeText(const std::string& text) override;
    void TakeInt(int32_t number) override { this->Set(static_cast<T>(number)); }
    void TakeFloat(float number) override;
    void TakeBool(bool flag) override { this->Set(static_cast<T>(flag)); }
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
    static constexpr float EPSILON = 1e-10f; // absolute values up to this count as false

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
    void TakeText(const std::string& text) override { Set(text); }
    void TakeInt(int32_t number) override;
    void TakeFloat(float number) override;
    void TakeBool(bool flag) override;
};

// Holds any value. Each Set tells the screen, even if the value is the same.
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
