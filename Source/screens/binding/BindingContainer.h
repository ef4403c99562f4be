#pragma once
// Decides whether the binders below it may bind. Panels permit it while they are shown.
//
//     class ShopPanel : public Component, public BindingContainer {
//         void Open() { SetBindingPermitted(true); }       // all binders below it show their models
//         void Close() { SetBindingPermitted(false); }     // and release them
//     };
#include "content/Names.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

class BindingContainer {
public:
    explicit BindingContainer(bool isPermitted) : _isPermitted(isPermitted) {}
    virtual ~BindingContainer() = default;

    bool IsBindingPermitted() const noexcept { return _isPermitted; }
    void SetBindingPermitted(bool isPermitted) {
        if (std::exchange(_isPermitted, isPermitted) == isPermitted) return;
        if (isPermitted) OnBindingPermitted();
        BindingPermissionChanged.Raise(isPermitted);
    }
    EventList<bool> BindingPermissionChanged;

protected:
    virtual void OnBindingPermitted() {} // before the binders are told

private:
    bool _isPermitted;
};

} // namespace Brackwen::Client
