#include "screens/ui/messages/MessageBoxDataProviders.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

using TipDirection = GenericTapTipAutoHideIntent::Direction;
QZ_ENUMERATION(TipDirection, Up, Right, Down, Left)

QZ_SCREEN_DATA(GenericMessageBoxModelData, NamedModelCollection, TitleModel, MessageModel, Message2Model,
               ShowCloseButton, IsDismissible, ButtonOneTextModel, ButtonTwoTextModel, ButtonThreeTextModel)
QZ_SCREEN_DATA(GenericTapTipModelData, NamedModelCollection, TitleModel, MessageModel)
QZ_SCREEN_DATA(GenericTapTipAutoHideModelData, NamedModelCollection, TitleModel, MessageModel, SizeModel, LifeTimeModel,
               ArrowDirectionModel, ActiveArrowModel)

void GenericMessageBoxDataProvider::Describe(DescriptionOf<GenericMessageBoxDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("MessageBoxData", &GenericMessageBoxDataProvider::MessageBoxData);
}

void GenericMessageBoxDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto box = intent.As<GenericMessageBoxIntent>();
    if (!box) return;
    MessageBoxData->TitleModel->Set(box->Title);
    MessageBoxData->MessageModel->Set(box->Message);
    MessageBoxData->Message2Model->Set(box->Message2);
    MessageBoxData->ShowCloseButton->Set(box->ShowCloseButton);
    _options = box->Options;
    if (_options.size() > cMaxOptions) _options.resize(cMaxOptions);
    const Ref<StringModel> texts[] = {MessageBoxData->ButtonOneTextModel, MessageBoxData->ButtonTwoTextModel,
                                      MessageBoxData->ButtonThreeTextModel};
    for (size_t i = 0; i < _options.size(); ++i) texts[i]->Set(_options[i].ButtonText);
    // Questions can be dismissed, unless the back button answers them.
    MessageBoxData->IsDismissible->Set(_options.size() > 1 &&
                                       std::ranges::none_of(_options, &GenericMessageBoxOption::IsPressedByBack));
}

void ErrorMessageBoxDataProvider::Describe(DescriptionOf<ErrorMessageBoxDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("ExceptionString", &ErrorMessageBoxDataProvider::ExceptionString);
    type.Injects(&ErrorMessageBoxDataProvider::_actionRegistry)
        .InjectsIfThere(&ErrorMessageBoxDataProvider::_errorBoxActions);
}

void ErrorMessageBoxDataProvider::Initialize(const Ref<IIntent>& intent) {
    ExceptionString->Set(intent.Cast<ErrorMessageIntent>()->ExceptionString);
    _actions.On(_actionRegistry, this,
                {{"DEBUG_suppress_popups", &ErrorMessageBoxDataProvider::OnSuppressPopups},
                 {"DEBUG_copy_to_clipboard", &ErrorMessageBoxDataProvider::OnCopyToClipboard}});
}

void ErrorMessageBoxDataProvider::OnRemove() {
    BrackwenDataProviderBase::OnRemove();
    _actions.UnsubscribeAll();
}

void ErrorMessageBoxDataProvider::OnSuppressPopups() {
    if (_errorBoxActions) _errorBoxActions->SuppressPopups();
}
void ErrorMessageBoxDataProvider::OnCopyToClipboard() {
    if (_errorBoxActions) _errorBoxActions->CopyToClipboard(ExceptionString->Value());
}

void InfoDialogDataProvider::Describe(DescriptionOf<InfoDialogDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
}
void InfoDialogDataProvider::Initialize(const Ref<IIntent>&) {
    QzLogger::LogDebug("InfoDialogDataProvider", "InfoDialogDataProvider: ");
}

void GenericTapTipDataProvider::Describe(DescriptionOf<GenericTapTipDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("TapTipData", &GenericTapTipDataProvider::TapTipData);
}
void GenericTapTipDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto tip = intent.As<GenericTapTipIntent>();
    if (!tip) return;
    TapTipData->TitleModel->Set(tip->Title);
    TapTipData->MessageModel->Set(tip->Message);
}

void GenericTapTipAutoHideDataProvider::Describe(DescriptionOf<GenericTapTipAutoHideDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("TapTipData", &GenericTapTipAutoHideDataProvider::TapTipData);
}
void GenericTapTipAutoHideDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto tip = intent.As<GenericTapTipAutoHideIntent>();
    if (!tip) return;
    TapTipData->TitleModel->Set(tip->Title);
    TapTipData->MessageModel->Set(tip->Message);
    if (tip->Size.x > 0) TapTipData->SizeModel->Set(tip->Size);
    TapTipData->LifeTimeModel->Set(tip->LifeTime);
    TapTipData->ArrowDirectionModel->Set(static_cast<int32_t>(tip->ArrowDirection));
    TapTipData->ActiveArrowModel->Set(tip->ActiveArrow);
}

} // namespace Brackwen::Client
