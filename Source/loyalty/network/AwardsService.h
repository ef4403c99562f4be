#pragma once
// The store's requests to the loyalty service: the balance, award pages, purchases and the wallet.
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

    // `loyaltyFunc` returns the balance that the game tracks. Pass it only for players without an account.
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
    // The service responds to the following three requests with only a status code.
    Task<UniResponse<ResponseModel>> Saved() const;
    Task<UniResponse<ResponseModel>> Save(std::string_view awardID) const;
    Task<UniResponse<ResponseModel>> RedeemOwnedAward(std::string_view transactionID) const;

    static std::string LocationParams(const Location& location); // "?lat=10.5&lon=-20.25", or empty without a location

private:
    const Ref<NetworkController> _network;
};

} // namespace Orvenna
