#pragma once
// The pages for founding a club, and for editing the club that the player manages.
//
//     "submit_guild_creation_request"                          founds a club
//     "guild_show_edit_page", "submit_guild_edit_request"      shows the club's data, and saves the player's changes
//     "guild_show_rename_page", "submit_guild_rename_request"  changes only the club's name
//
// The pages' buttons are enabled while the texts are neither too short nor too long. The server decides whether a name
// is allowed.
#include "features/clubs/GuildBanner.h"
#include "features/clubs/GuildModelBase.h"

namespace Brackwen::Client {

// A form with all data of a club except for its members.
class GuildFormModel : public GuildModelBase {
public:
    GuildFormModel(const ClubSystems& systems, int32_t errorMessageTitle);
    static void Describe(DescriptionOf<GuildFormModel>& type);

    Own<InputModel> Description;
    Own<BoolModel> NameMeetsMinRequirements, DescriptionMeetsMinRequirements{true};
    Own<GuildInsigniaModel> Banner;
    Own<ChoiceModel> _frequencyOptions, _privacyOptions, _levelRequiredOptions;
    Own<ArrayModel> Locations; // GuildLocationModel

protected:
    void ListenTo(InputModel& name);
    void FillForm(InputModel& name, const Guild::GuildDescriptor& club); // replaces all data of the previous club
    void SetName(const std::string& name);
    void SetDescription(const std::string& description);
    virtual void OnTextChanged() {}
    Guild::GuildDescriptor ReadForm() const; // returns everything except for the name and the location

    std::string _name, _description;
};

class GuildCreationModel final : public GuildFormModel {
public:
    explicit GuildCreationModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildCreationModel>& type);
    void OnAdd() override;

    Own<InputModel> RequestedName;
    Own<StringModel> _creationCost;

private:
    Task<> Create();
};

class GuildEditModel final : public GuildFormModel {
public:
    explicit GuildEditModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildEditModel>& type);
    void OnAdd() override;

    Own<InputModel> GuildName;
    Own<BoolModel> CanSaveChanges{true};

private:
    void OnTextChanged() override;
    Guild::GuildDescriptor ReadFormWithName() const;
    Task<> Save();

    Guild::GuildDescriptor _original; // the form's content when the page was opened
};

class GuildRenameModel final : public GuildModelBase {
public:
    explicit GuildRenameModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildRenameModel>& type);
    void OnAdd() override;

    Own<StringModel> GuildName; // the current name
    Own<InputModel> RequestedName;
    Own<BoolModel> NameMeetsMinRequirements;
    Own<StringModel> _renameCost;

private:
    void SetName(const std::string& name);
    void Show();
    Task<> Rename();

    std::string _requestedName;
};

} // namespace Brackwen::Client
