#pragma once
// Controls whether the binders below it in the scene may bind to their models. Panels permit binding while they are
// shown.
//
//     class ShopPanel : public Component, public BindingContainer {
//         void Open() { SetBindingPermitted(true); }       // all binders below the panel bind
//         void Close() { SetBindingPermitted(false); }     // all binders below the panel unbind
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
    virtual void OnBindingPermitted() {} // called before the binders are notified

private:
    bool _isPermitted;
};

} // namespace Brackwen::Client
