#include "loyalty/network/AwardsRecords.h"

#include "engine/ui/DescribeComponent.h"

namespace Orvenna {

QZ_COMPONENT(AwardRequiredInfo, Object, Address, Email)
QZ_COMPONENT(Award, ResponseModel, AwardID, OfferID, TypeID, PartnerId, PartnerName, Title, SubTitle, SubTitle2,
             SnipeText, ImageURL, Featured, Quantity, Price, LocationName, Duration, PlayerLimit, UnlockLevel,
             ExpireTime, RequiredInfo)
QZ_COMPONENT(AwardLink, Object, URL, Label, Title)
QZ_COMPONENT(AwardPopout, Object, Title, Body)
QZ_COMPONENT(AwardDetail, Award, Description, Links, Popouts, NonRefundable)
QZ_COMPONENT(AwardOwned, AwardDetail, TransactionID, UserCanCancel, ConfirmationCode)
QZ_COMPONENT(AwardsAccountInfo, ResponseModel, SupportCode, FirstName, LastName, Email, Address, Address2, City, State,
             Zip, Country, Phone, RequiredInfo)
QZ_COMPONENT(LaneMetadata, Object, ID, Order, Type, Featured, Title, Description, ImageURL, HeroImageURL, SubTitle)
QZ_COMPONENT(Section, Object, ID, Type, Title, SubTitle, LogoImageURL, CellImageURL)
QZ_COMPONENT(SwimLane, Object, Meta, Awards, Sections)
QZ_COMPONENT(AwardsLanesResponse, ResponseModel, Lanes, Meta)
QZ_COMPONENT(WalletLane, SwimLane, AwardsOwned)
QZ_COMPONENT(WalletResponse, ResponseModel, Available, History)
QZ_COMPONENT(LoyaltyResponse, ResponseModel, Loyalty)
QZ_COMPONENT(CancelAwardResponse, ResponseModel, ErrorMessage)

} // namespace Orvenna
