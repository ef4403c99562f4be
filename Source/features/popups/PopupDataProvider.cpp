#include "features/popups/PopupDataProvider.h"

namespace Brackwen::Client {

void PopupDataProvider::Describe(DescriptionOf<PopupDataProvider>& type) {
    using Self = PopupDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Strings, Images, Colors, Links)
    type.Injects(&Self::_metaSimProvider, &Self::_actionRegistry).InjectsIfThere(&Self::_deepLinks);
}

void PopupDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto shown = intent.As<PopupIntent>();
    if (!shown) return;
    _popup = shown->Popup;
    const auto& proto = _popup->Proto();
    for (const auto& [name, text] : proto->Strings) Strings->Add(name, New<StringModel>(TextOf(text)));
    for (const auto& [name, path] : proto->Images) Images->Add(name, New<SpriteModel>(path));
    for (const auto& [name, color] : proto->Colors) Colors->Add(name, New<ColorModel>(color));
    const auto context = New<MetaSimContext>(_metaSimProvider->Sim());
    for (const auto& [name, link] : proto->Links) Links->Add(name, New<LinkModel>(link, context));
}

void PopupDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    _actions.On(_actionRegistry, "popup_button_clicked", this, &PopupDataProvider::OnButtonClicked);
}

void PopupDataProvider::OnButtonClicked() {
    const auto link = Links->TryGetValue("button");
    const std::string address = link && link->Requirement->Value() ? link->URI->Value() : "";
    _actionRegistry->TryTriggerAction("close_popup");
    if (_deepLinks && !address.empty()) _deepLinks->OpenLink(address, {});
}

void PopupDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
    if (_popup) _actionRegistry->TryTriggerAction("popup_done", _popup->ActiveEventName());
}

} // namespace Brackwen::Client
