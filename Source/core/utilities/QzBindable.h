#pragma once
// Values that report their changes.
//
//     Ref<QzBindable<int32_t>> limit = New<QzBindable<int32_t>>(5);
//     limit->AddOnChangeCallback({this, &Stack::OnLimit}, _removalToken);   // void OnLimit(), or void OnLimit(int32_t)
//     limit->SetValue(6);
//
//     BindableGetter<int32_t> count([list] { return list->Count(); });      // for a value that is stored elsewhere
//     count.NotifyChanged();
//
// Callbacks are held weakly (see WeakFunc.h). Callbacks without a parameter are called first.
#include "core/utilities/IQzBindable.h"
#include "runtime/types/Describe.h"

namespace Qz::Core {

template<class T> class ReportingValue : public Object, public IQzBindable, public IQzBindableOf<T> {
public:
    void AddOnChangeCallback(const WeakAction<>& callback, const Ref<WeakToken>& removalToken = {}) override {
        _onModified.Add(callback, removalToken);
    }
    void AddOnChangeCallback(const WeakAction<T>& callback, const Ref<WeakToken>& removalToken = {}) override {
        _onChange.Add(callback, removalToken);
    }

protected:
    void NotifyCallbacks(T value) {
        _onModified.Invoke();
        _onChange.Invoke(std::move(value));
    }

private:
    WeakEvent<> _onModified;
    WeakEvent<T> _onChange;
};

template<class T> class QzBindable final : public ReportingValue<T> {
public:
    QzBindable() = default;
    explicit QzBindable(T value) : _value(std::move(value)) {}

    static void Describe(DescriptionOf<QzBindable>& type) {
        type.template Implements<IQzBindable>().template Implements<IQzBindableOf<T>>();
        type.template Constructor<>();
        type.template Constructor<T>({"value"});
        type.Field("_value", &QzBindable::_value);
        type.Property("Value", &QzBindable::GetValue, &QzBindable::SetValue);
        type.Implicit([](const Ref<QzBindable>& bindable) { return bindable->GetValue(); });
    }

    const T& GetValue() const noexcept { return _value; }
    operator const T&() const noexcept { return _value; }
    void SetValue(T value) { // does nothing if the value stays the same
        if (AreEqual(_value, value)) return;
        _value = value;
        this->NotifyCallbacks(std::move(value));
    }

private:
    T _value{};
};

template<class T> class BindableGetter final : public ReportingValue<T> {
public:
    explicit BindableGetter(std::function<T()> getter) : _getter(std::move(getter)) {}

    T GetValue() const { return _getter(); }
    void NotifyChanged() { this->NotifyCallbacks(_getter()); } // even if the value hasn't changed

private:
    std::function<T()> _getter;
};

} // namespace Qz::Core
