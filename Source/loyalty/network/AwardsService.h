#pragma once
// All that the store asks of the loyalty service: balance, pages of awards, purchases, the wallet.
//
//     AwardsService awards(network, nullptr);
//     const UniResponse<AwardsLanesResponse> home = co_await awards.Home(location);
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/network/NetworkController.h"

namespace Orvenna {

class AwardsService {
public:
    using Location = std::optional<LocationFix>;
    using LoyaltyFunc = std::function<std::optional<double>()>;

    // Pass `loyaltyFunc` for a player whom the service doesn't know: it returns the balance that the game keeps.
    AwardsService(Ref<NetworkController> network, LoyaltyFunc loyaltyFunc)
        : LocalLoyaltyProvider(std::move(loyaltyFunc)), _network(std::move(network)) {}

    const LoyaltyFunc LocalLoyaltyProvider;
    bool AnonymousPlayer() const { return static_cast<bool>(LocalLoyaltyProvider); }

    Task<UniResponse<AwardsAccountInfo>> Info() const;
    Task<UniResponse<AwardsAccountInfo>> UpdateInfo(const AwardsAccountInfo& accountInfo) const;
    Task<UniResponse<LoyaltyResponse>> Loyalty() const;
    Task<UniResponse<AwardsLanesResponse>> Home(const Location& location) const;
    Task<UniResponse<AwardsLanesResponse>> Explore(const Location& location) const;
    Task<UniResponse<AwardsLanesResponse>> SectionAwards(std::string_view section, std::string_view sectionID,
                                                         const Location& location) const;
    Task<UniResponse<AwardsLanesResponse>> Section(std::string_view section) const;
    Task<UniResponse<AwardsLanesResponse>> Search(std::string_view query) const;
    Task<UniResponse<AwardDetail>> Award(std::string_view awardID) const;
    Task<UniResponse<AwardOwned>> Purchase(std::string_view awardID, const AwardsAccountInfo& accountInfo) const;
    Task<UniResponse<WalletResponse>> OwnedAwards() const;
    Task<UniResponse<AwardOwned>> OwnedAward(std::string_view transactionID) const;
    Task<UniResponse<CancelAwardResponse>> CancelOwnedAward(std::string_view transactionID) const;
    // The service answers these three with a response code alone.
    Task<UniResponse<ResponseModel>> Saved() const;
    Task<UniResponse<ResponseModel>> Save(std::string_view awardID) const;
    Task<UniResponse<ResponseModel>> RedeemOwnedAward(std::string_view transactionID) const;

    static std::string LocationParams(const Location& location); // "?lat=10.5&lon=-20.25", or nothing

private:
    const Ref<NetworkController> _network;
};

} // namespace Orvenna
