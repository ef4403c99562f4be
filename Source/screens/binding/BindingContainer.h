#pragma once
// What stands above binders and says whether they may bind. Panels let them while they are shown.
//
//     class ShopPanel : public Component, public BindingContainer {
//         void Open() { SetBindingPermitted(true); }       // all binders below it show their models
//         void Close() { SetBindingPermitted(false); }     // and leave them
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
    virtual void OnBindingPermitted() {} // before the binders hear of it

private:
    bool _isPermitted;
};

} // namespace Brackwen::Client
