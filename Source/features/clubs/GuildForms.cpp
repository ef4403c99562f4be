#include "features/clubs/GuildForms.h"

#include "core/localization/Translated.h"
#include "engine/text/RichText.h"
#include "game/HardCodedStrings.h"
#include "game/clubs/GuildCommands.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
namespace Strings = HardCodedProtoIDs::Strings;

QZ_SCREEN_DATA(GuildFormModel, GuildModelBase, Description, NameMeetsMinRequirements, DescriptionMeetsMinRequirements,
               Banner, _frequencyOptions, _privacyOptions, _levelRequiredOptions, Locations)
QZ_SCREEN_DATA(GuildCreationModel, GuildFormModel, RequestedName, _creationCost)
QZ_SCREEN_DATA(GuildEditModel, GuildFormModel, GuildName, CanSaveChanges)
QZ_SCREEN_DATA(GuildRenameModel, GuildModelBase, GuildName, RequestedName, NameMeetsMinRequirements, _renameCost)

static bool IsBetween(std::string_view text, int32_t min, int32_t max) {
    const int32_t length = CountUtf16(text);
    return length >= min && length <= max;
}

GuildFormModel::GuildFormModel(const ClubSystems& systems, int32_t errorMessageTitle)
    : GuildModelBase(systems, errorMessageTitle), Banner(*systems.Rules),
      _frequencyOptions(TranslatedEach(systems.Rules->PlayFrequencies)),
      _privacyOptions(TranslatedEach(systems.Rules->PrivacyOptions)),
      _levelRequiredOptions(TranslatedEach(systems.Rules->LevelRequiredOptions)),
      Locations(CreateLocations(*systems.Rules)) {
    const auto onDescription = WeakDelegate(this, &GuildFormModel::SetDescription);
    Description->OnValueChanged.Add(onDescription);
    Description->OnValueSubmit.Add(onDescription);
    SetName("");
}

void GuildFormModel::ListenTo(InputModel& name) {
    const auto onName = WeakDelegate(this, &GuildFormModel::SetName);
    name.OnValueChanged.Add(onName);
    name.OnValueSubmit.Add(onName);
}

void GuildFormModel::SetName(const std::string& name) {
    _name = Trim(name);
    NameMeetsMinRequirements->Set(IsBetween(_name, _systems.Rules->MinNameLength, _systems.Rules->MaxNameLength));
    OnTextChanged();
}

void GuildFormModel::SetDescription(const std::string& description) {
    _description = description;
    DescriptionMeetsMinRequirements->Set(
        IsBetween(description, _systems.Rules->MinDescriptionLength, _systems.Rules->MaxDescriptionLength));
    OnTextChanged();
}

void GuildFormModel::FillForm(InputModel& name, const Guild::GuildDescriptor& club) {
    name.Set(club.Name);
    SetName(club.Name);
    Description->Set(club.Description);
    SetDescription(club.Description);
    Banner->InitFrom(club.Insignia);
    const auto choose = [](ChoiceModel& options, const std::string& text) {
        options.SetIndex(0); // the default if the text isn't among the options
        options.InitFromValue(Translated(text));
    };
    choose(*_frequencyOptions, club.PlayFrequency);
    choose(*_levelRequiredOptions, club.LevelRequirement);
    choose(*_privacyOptions, TextOf(club.Privacy));
    Trigger("Reset");
}

// Stores the untranslated texts from the content, because other players read them in their own languages.
Guild::GuildDescriptor GuildFormModel::ReadForm() const {
    const auto chosen = [](const ChoiceModel& options, const Array<std::string>& texts) {
        return texts[static_cast<size_t>(options.Index())];
    };
    const Sim::Proto::ProtoGuild& rules = *_systems.Rules;
    Guild::GuildDescriptor club;
    club.Insignia = Banner->ToInsignia();
    club.Privacy = Guild::GuildDescriptor::ToPrivacy(chosen(*_privacyOptions, rules.PrivacyOptions));
    club.LevelRequirement = chosen(*_levelRequiredOptions, rules.LevelRequiredOptions);
    club.PlayFrequency = chosen(*_frequencyOptions, rules.PlayFrequencies);
    club.Description = club.MOTD = _description;
    return club;
}

// A new club.

GuildCreationModel::GuildCreationModel(const ClubSystems& systems)
    : GuildFormModel(systems, Strings::GuildCreationErrorTitle),
      _creationCost(Translated(systems.Rules->CreationCost)) {
    ListenTo(*RequestedName);
}

void GuildCreationModel::OnAdd() {
    GuildFormModel::OnAdd();
    _actions.On(_systems.Actions, "submit_guild_creation_request", this, [](GuildCreationModel& self) {
        if (!self.IsSubmitting()) ForgetTask(self.Create());
    });
}

Task<> GuildCreationModel::Create() {
    const Submission submission(*this);
    Guild::GuildDescriptor club = ReadForm();
    if (Locations->Count() > 0) club.Nationality = Locations->At<GuildLocationModel>(0)->Name->Value();
    constexpr const char* cHint = "InitializeGuildOrError";
    if (!co_await Send(New<ReserveGuildNameCmd>(_name), cHint) || !co_await Send(New<InitializeGuildCmd>(club), cHint))
        co_return;
    const bool isFetched = co_await Send(New<FetchGuildCmd>(true), cHint);
    FillForm(*RequestedName, {}); // clears the form for the player's next club
    if (!isFetched) co_return;
    ShowMessage(Translated("Create Club"), Translated("You are now the leader of {0}!", _systems.ClubName()));
    Trigger("guild_show_chat");
    Trigger("guild_sync_league_events");
}

// The player's own club.

GuildEditModel::GuildEditModel(const ClubSystems& systems) : GuildFormModel(systems, Strings::GuildJoinErrorTitle) {
    ListenTo(*GuildName);
    NameMeetsMinRequirements->Set(true); // the page opens with the club's current name
}

void GuildEditModel::OnAdd() {
    GuildFormModel::OnAdd();
    _actions.On(_systems.Actions, "guild_show_edit_page", this, [](GuildEditModel& self) {
        self.FillForm(*self.GuildName, self._systems.Club()->Descriptor);
        self._original = self.ReadFormWithName();
    });
    _actions.On(_systems.Actions, "submit_guild_edit_request", this, [](GuildEditModel& self) {
        if (!self.IsSubmitting()) ForgetTask(self.Save());
    });
}

void GuildEditModel::OnTextChanged() {
    CanSaveChanges->Set(NameMeetsMinRequirements->Value() && DescriptionMeetsMinRequirements->Value());
}

Guild::GuildDescriptor GuildEditModel::ReadFormWithName() const {
    Guild::GuildDescriptor club = ReadForm();
    club.Name = _name;
    return club;
}

// Saves only the player's own changes, because others may have changed the rest since the page was opened. Reads the
// form first, because the form is refilled if the player reopens the page while this function waits for the server.
Task<> GuildEditModel::Save() {
    using Club = Guild::GuildDescriptor;
    const Submission submission(*this);
    const Club original = _original;
    Club club = ReadFormWithName();
    if (!co_await Confirm(Translated("Save Changes"),
                          Translated("Are you sure you would like to save your changes?")) ||
        !co_await Send(New<FetchGuildCmd>(), "FetchGuildCmd"))
        co_return;
    const Club current = _systems.Club()->Descriptor;
    const auto keep = [&](auto part) {
        if (club.*part == original.*part) club.*part = current.*part;
    };
    for (const auto text : {&Club::Name, &Club::Description, &Club::LevelRequirement, &Club::PlayFrequency}) keep(text);
    keep(&Club::Privacy);
    club.MOTD = club.Description;
    club.Nationality = current.Nationality;
    if (club.Name != current.Name && !co_await Send(New<RenameGuildCmd>(club.Name), "UpdateGuildInfoCmd")) co_return;
    if (!co_await Send(New<UpdateGuildInfoCmd>(club), "EditGuildInfoCmd")) co_return;
    ShowMessage(Translated("Edit Club"), Translated("Changes to {0} have been saved.", _systems.ClubName()));
    Trigger("guild_show_chat");
    Trigger("guild_refresh_info");
}

GuildRenameModel::GuildRenameModel(const ClubSystems& systems)
    : GuildModelBase(systems, Strings::GuildGenericError), RequestedName("", true),
      _renameCost(Translated(systems.Rules->RenameCost)) {
    const auto onName = WeakDelegate(this, &GuildRenameModel::SetName);
    RequestedName->OnValueChanged.Add(onName);
    RequestedName->OnValueSubmit.Add(onName);
    SetName("");
}

void GuildRenameModel::OnAdd() {
    GuildModelBase::OnAdd();
    _actions.On(_systems.Actions, "guild_show_rename_page", this, &GuildRenameModel::Show);
    _actions.On(_systems.Actions, "submit_guild_rename_request", this, [](GuildRenameModel& self) {
        if (!self.IsSubmitting()) ForgetTask(self.Rename());
    });
}

void GuildRenameModel::SetName(const std::string& name) {
    _requestedName = Trim(name);
    NameMeetsMinRequirements->Set(
        IsBetween(_requestedName, _systems.Rules->MinNameLength, _systems.Rules->MaxNameLength));
}

void GuildRenameModel::Show() {
    GuildName->Set(_systems.Club()->Descriptor.Name);
    RequestedName->Set("");
    SetName("");
}

Task<> GuildRenameModel::Rename() {
    const Submission submission(*this);
    if (!co_await Confirm(Translated("Change Club Name"),
                          Translated("Are you sure you would like to change the club name to {0}?",
                                     Engine::RichText::Escape(_requestedName))) ||
        !co_await Send(New<RenameGuildCmd>(_requestedName), "RenameGuildCmd"))
        co_return;
    ShowMessage(Translated("Change Club Name"),
                Translated("The club name has been changed to {0}.", _systems.ClubName()));
    Trigger("guild_hide_rename_page");
    Trigger("guild_show_chat");
}

} // namespace Brackwen::Client
