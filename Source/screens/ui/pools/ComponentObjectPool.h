#pragma once
// A pool of copies of one template, created in advance.
//
//     ComponentObjectPool<Toast> toasts(toastTemplate, spare, 2);   // `spare`: the inactive parent of unused copies
//     Toast* toast = toasts.Fetch();                                // inactive until it has an active parent
//     toast->Owner().SetParent(&tray);
//     toasts.Release(*toast);                                       // inactive again
//
// Copies are reused in the order in which they were released. When none are left, the pool creates another
// `initPoolSize` copies.
#include "screens/EngineNames.h"

#include <deque>

namespace Brackwen::Client {

template<class T> class ComponentObjectPool {
public:
    // The template is the object that has the component `model`, with everything below it.
    ComponentObjectPool(const T& model, SceneObject& inactiveParent, int32_t initPoolSize)
        : _model(RefTo(&model.Owner())), _inactiveParent(&inactiveParent), _initPoolSize(initPoolSize) {
        IncreasePoolSize(initPoolSize);
    }

    void IncreasePoolSize(int32_t count) {
        for (int32_t i = 0; i < count; ++i)
            _free.emplace_back(_model->Instantiate(_inactiveParent.Get())->template Get<T>());
    }
    T* Fetch() { // null if the pool is empty and `initPoolSize` is 0
        std::erase_if(_free, [](const Handle<T>& each) { return !each; });
        if (_free.empty()) IncreasePoolSize(_initPoolSize);
        if (_free.empty()) return nullptr;
        T* fetched = _free.front().Get();
        _free.pop_front();
        _active.emplace_back(fetched);
        if (!fetched->Owner().IsActiveSelf()) fetched->Owner().SetActive(true);
        return fetched;
    }
    bool Release(T& object) { // returns false if the object wasn't fetched
        if (!StopTracking(object)) return false;
        object.Owner().SetParent(_inactiveParent.Get());
        _free.emplace_back(&object);
        return true;
    }
    void ReleaseAll() {
        while (!_active.empty())
            if (T* object = _active.front().Get())
                Release(*object);
            else
                _active.erase(_active.begin());
    }
    // Forgets an object that won't be released.
    bool StopTracking(const T& object) {
        return std::erase_if(_active, [&](const Handle<T>& each) { return each.Get() == &object; }) != 0;
    }
    size_t ActiveCount() const noexcept { return _active.size(); }

private:
    Ref<const SceneObject> _model;
    Handle<SceneObject> _inactiveParent;
    int32_t _initPoolSize;
    std::deque<Handle<T>> _free;
    std::vector<Handle<T>> _active;
};

} // namespace Brackwen::Client
