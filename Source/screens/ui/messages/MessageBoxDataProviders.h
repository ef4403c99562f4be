#pragma once
// The data providers of message boxes and tap tips. Templates bind to their models, such as "MessageBoxData.TitleModel"
// and "TapTipData.MessageModel". The intents are in MessageBoxIntents.h.
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/messages/MessageBoxIntents.h"

namespace Brackwen::Client {

class GenericMessageBoxModelData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<GenericMessageBoxModelData>& type);
    Own<StringModel> TitleModel, MessageModel, Message2Model;
    Own<BoolModel> ShowCloseButton;
    Own<BoolModel> IsDismissible; // whether a tap outside the card closes the box
    Own<StringModel> ButtonOneTextModel, ButtonTwoTextModel, ButtonThreeTextModel; // empty: the button isn't shown
};

class GenericMessageBoxDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr size_t cMaxOptions = 3;

    static void Describe(DescriptionOf<GenericMessageBoxDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    const std::vector<GenericMessageBoxOption>& Options() const noexcept { return _options; } // the buttons shown

    Own<GenericMessageBoxModelData> MessageBoxData;

private:
    std::vector<GenericMessageBoxOption> _options;
};

// Handles the two buttons that error messages show to testers. Registered as a service in the container.
class IErrorBoxActions {
public:
    virtual ~IErrorBoxActions() = default;
    virtual void SuppressPopups() = 0; // lasts until the game exits
    virtual void CopyToClipboard(const std::string& text) = 0;
};

// Provides the error text of a message box.
class ErrorMessageBoxDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<ErrorMessageBoxDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnRemove() override;

    Own<StringModel> ExceptionString;

private:
    void OnSuppressPopups();
    void OnCopyToClipboard();

    Ref<UIActionRegistry> _actionRegistry;
    Ref<IErrorBoxActions> _errorBoxActions;
    ActionSubscriber _actions;
};

class InfoDialogDataProvider final : public BrackwenDataProviderBase { // for dialogs whose text is in the template
public:
    static void Describe(DescriptionOf<InfoDialogDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
};

class GenericTapTipModelData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<GenericTapTipModelData>& type);
    Own<StringModel> TitleModel, MessageModel;
};

class GenericTapTipDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<GenericTapTipDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    Own<GenericTapTipModelData> TapTipData;
};

class GenericTapTipAutoHideModelData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<GenericTapTipAutoHideModelData>& type);
    Own<StringModel> TitleModel, MessageModel;
    Own<Vector3Model> SizeModel{420.0f}; // only the width is used: the tip is as high as its text
    Own<FloatModel> LifeTimeModel;
    Own<IntModel> ArrowDirectionModel;
    Own<BoolModel> ActiveArrowModel;
};

class GenericTapTipAutoHideDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<GenericTapTipAutoHideDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    Own<GenericTapTipAutoHideModelData> TapTipData;
};

} // namespace Brackwen::Client
