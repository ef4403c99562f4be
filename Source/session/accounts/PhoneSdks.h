#pragma once
// Interfaces to a phone's SDKs: a social network, linked accounts, analytics and advertising. The default
// implementations are stubs: nobody can sign in with them, and they record nothing. On a device with SDKs, derive from
// these classes and add the derived objects to the container.
//
//     if (services->Resolve<FacebookSDKManager>()->IsLoggedIn()) …
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Object.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/time/DateTime.h"

#include <optional>
#include <string>
#include <vector>

namespace Brackwen::Client {

class FacebookSDKManager : public Qz::Object {
public:
    struct AuthResult {
        bool Success = false, Cancelled = false;
        std::string ErrorString;
    };
    struct AccessToken {
        std::string TokenString, UserId;
        std::optional<Qz::DateTime> LastRefresh;
    };

    virtual bool IsAvailable() const { return false; }
    virtual bool IsLoggedIn() const { return false; }
    // Completes immediately if the player is already logged in. `permissions` lists the data that the game may read.
    virtual Qz::Task<AuthResult> Login(std::vector<std::string> permissions) {
        (void)permissions;
        return Qz::CompletedTask(AuthResult{.ErrorString = "This device has no social network."});
    }
    virtual void Logout() {}
    virtual AccessToken CurrentAccessToken() const { return {}; }
    virtual Qz::Task<std::string> Get(std::string path) { // returns data from the social network as JSON
        (void)path;
        return Qz::CompletedTask(std::string());
    }
};

// Links a player's accounts in several games.
class QzHexabondManager : public Qz::Object {
public:
    virtual bool IsLoggedIn() const { return false; }
    virtual void Logout() {}
    virtual void MergeAccountWithProvider(const std::string& provider, const std::string& playerId,
                                          const std::string& socialUserId) {
        (void)provider, (void)playerId, (void)socialUserId;
    }
    // `socialUserId` is the player's id in the social network used to sign in, and may be empty.
    virtual void LoginWithSocial(const std::string& playerId, const std::string& socialUserId) {
        (void)playerId, (void)socialUserId;
    }
    virtual void TrackStartup(const std::string& scene) { (void)scene; }
    virtual void TrackRetention(int32_t day) { (void)day; } // called when the player returns on day 1, 3 or 7
    virtual void TrackSessionStart() {}
    virtual void TrackPlayer(int32_t level, double chips) { (void)level, (void)chips; } // called on entering the lobby
    virtual void TrackEvent(const std::string& name) { (void)name; }                    // for example "StoreVisit"
    virtual void TrackGame(const std::string& game, const std::string& action) {        // for example ("zidor", "play")
        (void)game, (void)action;
    }
    virtual void TrackPurchase(const std::string& productId, const std::string& bundleId, const std::string& currency,
                               double price) {
        (void)productId, (void)bundleId, (void)currency, (void)price;
    }
    virtual void TrackPurchaseAttempt(const std::string& productId, const std::string& bundleId,
                                      const std::string& currency, double price) {
        (void)productId, (void)bundleId, (void)currency, (void)price;
    }
    virtual void TrackMilestoneComplete(const std::string& milestone, const std::string& action, int32_t goal,
                                        int32_t value) { // for example ("Ostrel", "CasinoUnlocked", 0, 0)
        (void)milestone, (void)action, (void)goal, (void)value;
    }
    virtual void TrackFinishedGuide() {} // the player has finished the tutorial
    virtual void TrackViewAdAttempt() {} // the player has chosen to watch an ad
    virtual void TrackViewAdComplete() {}
};

// Collects analytics, such as how many players finish the tutorial.
class FirebaseSDKManager : public Qz::Object {
public:
    struct Identity { // if empty, the SDK reads the identity from the app's files
        std::string ProjectId, AppId, ApiKey;
    };
    virtual Qz::Task<bool> Start(Identity identity) { // completes with false if the service isn't available
        (void)identity;
        return Qz::CompletedTask(false);
    }
    virtual void SetUserId(const std::string& id) { (void)id; } // for crash reports
    virtual void LogEvent(const std::string& name) { (void)name; }
    virtual void LogCustomEvent(const std::string& name, const Qz::JsonObject& parameters) {
        (void)name, (void)parameters;
    }
    virtual void LogPurchase(double price, const std::string& currency) { (void)price, (void)currency; }
    void TrackFTUECompleteEvent() { LogEvent("ftue_complete"); }
};

// Determines which ad brought the player to the game.
class AdjustSDKManager : public Qz::Object {
public:
    enum class Environment : int32_t { Sandbox, Production };
    enum class LogLevel : int32_t { Verbose = 1, Debug, Info, Warn, Error, Assert, Suppress };
    struct Settings {
        std::string AppToken;
        Environment Environment;
        LogLevel LogLevel;
        bool SendInBackground = false, EventBuffering = false, LaunchDeferredDeepLink = false;
    };
    virtual void Start(const Settings& settings) { (void)settings; }
    virtual void SetIsPaused(bool isPaused) { (void)isPaused; } // true while the game is in the background

    // The device's advertising ids. Both are empty until the SDK provides them.
    virtual std::string GetAdid() const { return {}; }
    virtual std::string GetGoogleAdId() const { return {}; } // the platform's own id
    virtual void TrackEvent(const std::string& token) { (void)token; }
    virtual void TrackRevenueEvent(const std::string& token, double revenue, const std::string& currency) {
        (void)token, (void)revenue, (void)currency;
    }
};

} // namespace Brackwen::Client
