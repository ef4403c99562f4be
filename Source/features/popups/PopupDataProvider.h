#pragma once
// Provides a popup's panel with the texts, images, colours and links that the content defines for the popup, by name.
//
//     {"type": "LabelBinder", "DataKey": "Strings.title"}, {"type": "ImageBinder", "DataKey": "Images.picture"}
//
// The action "popup_button_clicked" closes the popup and opens the link named "button". After the panel has closed, the
// provider triggers "popup_done" with the name of the moment that opened the popup.
#include "features/popups/Popup.h"
#include "screens/binding/BinderServices.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

struct PopupIntent final : IntentRecord {
    explicit PopupIntent(Ref<Client::Popup> popup) : Popup(std::move(popup)) {}
    const Ref<Client::Popup> Popup;
};

class PopupDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PopupDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PopupIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<DictionaryModel<StringModel>> Strings;
    Own<DictionaryModel<SpriteModel>> Images;
    Own<DictionaryModel<ColorModel>> Colors;
    Own<DictionaryModel<LinkModel>> Links;

private:
    void OnButtonClicked();

    Ref<Popup> _popup;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<IDeepLinks> _deepLinks; // may be null
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
