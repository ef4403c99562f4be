#pragma once
// A request for a server document that a command needs. The server applies such a command before the client does.
//
//     std::vector<Ref<FetchRequest>> MakeFetchRequests(…) override {
//         return {New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor), New<GuildFetchRequest>()};
//     }
//     JsonObject sent = FormatFetchRequestJson(requests);      // {"group": {"type": "guild"}, "shared_values": {…}}
//
// Derived classes define what is sent to the server:
//
//     class GuildFetchRequest : public FetchRequest {
//         const ISharedKey& SharedKey() const override { return MetaSharedKeys::Guild; }
//         std::optional<JsonValue> ToJson() const override { return JsonObject{{"type", "guild"}}; }
#include "game/shared/SharedKey.h"
#include "runtime/types/Array.h"

namespace Brackwen::Sim {

class FetchRequest : public Object {
public:
    virtual const ISharedKey& SharedKey() const = 0;
    // Returns the value that is sent under the key's name, or nullopt for documents that the server sends unprompted.
    virtual std::optional<JsonValue> ToJson() const { return std::nullopt; }
};
using FetchRequests = std::vector<Ref<FetchRequest>>;

// A request for a shared value. The server finds the document by the name that the key generates from the player's ids.
class ISharedKeyFetchRequest : public FetchRequest {
public:
    const ISharedKey& SharedKey() const override { return _sharedKey; }
    virtual std::string EncodePayload() const { return {}; }
    virtual std::string FormatDocumentKey(const SharedKeyExternalIDs& externalIDs) const {
        return _sharedKey.Decode(externalIDs, EncodePayload());
    }

protected:
    explicit ISharedKeyFetchRequest(const ISharedKey& key) : _sharedKey(key) {}

private:
    const ISharedKey& _sharedKey;
};

class SharedKeyFetchRequest final : public ISharedKeyFetchRequest {
public:
    explicit SharedKeyFetchRequest(const Sim::SharedKey& key) : ISharedKeyFetchRequest(key) {}
};

template<class TPayload> class SharedKeyFetchRequestOf final : public ISharedKeyFetchRequest {
public:
    SharedKeyFetchRequestOf(const SharedKeyOf<TPayload>& key, TPayload payload)
        : ISharedKeyFetchRequest(key), Payload(std::move(payload)) {}

    std::string EncodePayload() const override { return Serialization::SerializationUtil::SerializeToBase64(Payload); }

    const TPayload Payload;
};

// Returns the JSON to send to the server. If several requests are for the same document, only the last one is sent.
// Throws ArgumentException if two requests are for the same shared value. `keyMapping` receives the key of each
// request, by the request's name in the JSON.
using FetchKeyMapping = Dictionary<std::string, const ISharedKey*>;
JsonObject FormatFetchRequestJson(const FetchRequests& requests, FetchKeyMapping* keyMapping = nullptr);

} // namespace Brackwen::Sim
