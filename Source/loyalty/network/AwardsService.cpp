#include "loyalty/network/AwardsService.h"

#include "runtime/text/Strings.h"

namespace Orvenna {

std::string AwardsService::LocationParams(const Location& location) {
    return location ? Format("?lat={0}&lon={1}", location->latitude, location->longitude) : "";
}

static std::string PathOf(std::string_view folder, std::string_view id) {
    return std::string(folder) + EscapeUrlPart(id);
}
static std::string SectionPath(std::string_view section) { return PathOf("awards/section/", ToLower(section)); }

Task<UniResponse<AwardsAccountInfo>> AwardsService::Info() const {
    return Perform<AwardsAccountInfo>(_network, "GET", "awards/info");
}
Task<UniResponse<AwardsAccountInfo>> AwardsService::UpdateInfo(const AwardsAccountInfo& accountInfo) const {
    return Perform<AwardsAccountInfo>(_network, "POST", "awards/info", WriteRecord(accountInfo));
}
Task<UniResponse<LoyaltyResponse>> AwardsService::Loyalty() const {
    return Perform<LoyaltyResponse>(_network, "GET", "awards/loyalty");
}

Task<UniResponse<AwardsLanesResponse>> AwardsService::Home(const Location& location) const {
    return Perform<AwardsLanesResponse>(_network, "GET", "awards/home" + LocationParams(location));
}
Task<UniResponse<AwardsLanesResponse>> AwardsService::Explore(const Location& location) const {
    return Perform<AwardsLanesResponse>(_network, "GET", "awards/explore" + LocationParams(location));
}
Task<UniResponse<AwardsLanesResponse>>
AwardsService::SectionAwards(std::string_view section, std::string_view sectionID, const Location& location) const {
    return Perform<AwardsLanesResponse>(_network, "GET",
                                        PathOf(SectionPath(section) + "/", sectionID) + LocationParams(location));
}
Task<UniResponse<AwardsLanesResponse>> AwardsService::Section(std::string_view section) const {
    return Perform<AwardsLanesResponse>(_network, "GET", SectionPath(section));
}
Task<UniResponse<AwardsLanesResponse>> AwardsService::Search(std::string_view query) const {
    return Perform<AwardsLanesResponse>(_network, "GET", PathOf("awards/search/?clientIp=&q=", query));
}

Task<UniResponse<AwardDetail>> AwardsService::Award(std::string_view awardID) const {
    return Perform<AwardDetail>(_network, "GET", PathOf("awards/award/", awardID));
}
Task<UniResponse<AwardOwned>> AwardsService::Purchase(std::string_view awardID,
                                                      const AwardsAccountInfo& accountInfo) const {
    return Perform<AwardOwned>(_network, "POST", PathOf("awards/purchase/", awardID), WriteRecord(accountInfo));
}

Task<UniResponse<WalletResponse>> AwardsService::OwnedAwards() const {
    return Perform<WalletResponse>(_network, "GET", "awards/wallet");
}
Task<UniResponse<AwardOwned>> AwardsService::OwnedAward(std::string_view transactionID) const {
    return Perform<AwardOwned>(_network, "GET", PathOf("awards/wallet/", transactionID));
}
Task<UniResponse<CancelAwardResponse>> AwardsService::CancelOwnedAward(std::string_view transactionID) const {
    return Perform<CancelAwardResponse>(_network, "DELETE", PathOf("awards/wallet/", transactionID));
}

Task<UniResponse<ResponseModel>> AwardsService::Saved() const {
    return Perform<ResponseModel>(_network, "GET", "awards/saved");
}
Task<UniResponse<ResponseModel>> AwardsService::Save(std::string_view awardID) const {
    return Perform<ResponseModel>(_network, "PUT", PathOf("awards/save/", awardID));
}
Task<UniResponse<ResponseModel>> AwardsService::RedeemOwnedAward(std::string_view transactionID) const {
    return Perform<ResponseModel>(_network, "PUT", PathOf("awards/redeem/", transactionID));
}

} // namespace Orvenna
