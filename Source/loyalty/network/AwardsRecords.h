#pragma once
// The loyalty service's records about awards. The names of the fields are the keys in the service's JSON (Records.h).
#include "loyalty/network/Records.h"

namespace Orvenna {

// The data that a player must provide to get an award.
class AwardRequiredInfo : public Object {
public:
    static void Describe(DescriptionOf<AwardRequiredInfo>& type);
    bool Address = false, Email = false;
    bool InfoRequired() const noexcept { return Address || Email; }
};

class Award : public ResponseModel {
public:
    static void Describe(DescriptionOf<Award>& type);
    int32_t AwardID = 0;
    int32_t OfferID = 0; // identifies the award in purchases
    int32_t TypeID = 0, PartnerId = 0;
    std::string PartnerName, Title, SubTitle, SubTitle2, SnipeText, ImageURL;
    bool Featured = false;
    int32_t Quantity = -1; // number of awards left; unlimited if negative
    double Price = 0;      // in loyalty points
    std::string LocationName;
    int32_t Duration = 0, PlayerLimit = 0, UnlockLevel = 0;
    std::string ExpireTime;
    Ref<AwardRequiredInfo> RequiredInfo;

    std::string OfferIDString() const { return std::to_string(OfferID); }
};

class AwardLink : public Object {
public:
    static void Describe(DescriptionOf<AwardLink>& type);
    std::string URL, Label, Title;
};

class AwardPopout : public Object {
public:
    static void Describe(DescriptionOf<AwardPopout>& type);
    std::string Title, Body;
};

class AwardDetail : public Award {
public:
    static void Describe(DescriptionOf<AwardDetail>& type);
    std::string Description;
    std::vector<Ref<AwardLink>> Links;
    std::vector<Ref<AwardPopout>> Popouts;
    bool NonRefundable = false;
};

class AwardOwned : public AwardDetail {
public:
    static void Describe(DescriptionOf<AwardOwned>& type);
    int32_t TransactionID = 0;
    bool UserCanCancel = false;
    std::string ConfirmationCode;
};

class AwardsAccountInfo : public ResponseModel {
public:
    static void Describe(DescriptionOf<AwardsAccountInfo>& type);
    std::string SupportCode, FirstName, LastName, Email, Address, Address2, City, State, Zip, Country, Phone;
    Ref<AwardRequiredInfo> RequiredInfo = New<AwardRequiredInfo>(); // required for the award that is being bought
};

class LaneMetadata : public Object {
public:
    static void Describe(DescriptionOf<LaneMetadata>& type);
    std::string ID;
    int32_t Order = 0;
    std::string Type; // "awards" for a lane of awards; any other type is a lane of sections
    bool Featured = false;
    std::string Title, Description, ImageURL, HeroImageURL, SubTitle;
};

// A link to another page, such as a partner's.
class Section : public Object {
public:
    static void Describe(DescriptionOf<Section>& type);
    std::string ID, Type, Title, SubTitle, LogoImageURL, CellImageURL;
};

class SwimLane : public Object {
public:
    static void Describe(DescriptionOf<SwimLane>& type);
    Ref<LaneMetadata> Meta;
    std::vector<Ref<Award>> Awards;
    std::vector<Ref<Section>> Sections;
};

class AwardsLanesResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<AwardsLanesResponse>& type);
    std::vector<Ref<SwimLane>> Lanes;
    Ref<LaneMetadata> Meta;
};

class WalletLane : public SwimLane {
public:
    static void Describe(DescriptionOf<WalletLane>& type);
    std::vector<Ref<AwardOwned>> AwardsOwned;
};

class WalletResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<WalletResponse>& type);
    std::vector<Ref<WalletLane>> Available, History;
};

class LoyaltyResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<LoyaltyResponse>& type);
    double Loyalty = 0;
};

class CancelAwardResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<CancelAwardResponse>& type);
    std::string ErrorMessage;
};

} // namespace Orvenna
