#pragma once
// Identifies a kind of document that the server stores separately from the player's state, such as the player's club,
// the club's requests or the player's messages.
//
//     const SharedKey Requests("guild_collectable_requests",
//                              [](const SharedKeyExternalIDs& ids) { return "guild:requests:" + ids.GuildID; });
//     Requests.PersistenceID()                            // where a command finds the document
//     Requests.Decode(sim->SharedExternalIDs(), {})       // the server's name for this player's document
//
// Keys are compared by address and live as long as the process. MetaSharedKeys.h has the game's keys.
#include "game/shared/SharedKeyExternalIDs.h"
#include "runtime/collections/Dictionary.h"
#include "serialization/SerializationUtil.h"
#include "simulation/PersistenceID.h"

namespace Brackwen::Sim {

class ISharedKey {
public:
    virtual ~ISharedKey() = default;

    int32_t UniqueID() const noexcept { return _uniqueID; }
    const DeferredSim::PersistenceID& PersistenceID() const noexcept { return _persistenceID; }
    virtual std::string Decode(const SharedKeyExternalIDs& ids, std::string_view encodedPayload) const = 0;
    virtual std::string ToString() const = 0;

protected:
    explicit ISharedKey(const std::string& uniqueName);

private:
    int32_t _uniqueID;
    DeferredSim::PersistenceID _persistenceID;
};

class SharedKey final : public ISharedKey {
public:
    using Formatter = std::function<std::string(const SharedKeyExternalIDs&)>;

    // Without a formatter, the server's name for the document is the unique name.
    explicit SharedKey(const std::string& uniqueName, Formatter formatter = {})
        : ISharedKey(uniqueName), _formatter(std::move(formatter)) {}

    std::string Decode(const SharedKeyExternalIDs& ids, std::string_view) const override {
        return _formatter ? _formatter(ids) : PersistenceID().Name();
    }
    std::string ToString() const override { return "SharedKey: " + PersistenceID().Name(); }

private:
    Formatter _formatter;
};

// A key for many documents of one kind. The payload identifies the document.
template<class TPayload> class SharedKeyOf final : public ISharedKey {
public:
    using Formatter = std::function<std::string(const SharedKeyExternalIDs&, const TPayload&)>;

    SharedKeyOf(const std::string& uniqueName, Formatter formatter)
        : ISharedKey(uniqueName), _formatter(std::move(formatter)) {}

    std::string Decode(const SharedKeyExternalIDs& ids, const TPayload& payload) const {
        return _formatter(ids, payload);
    }
    std::string Decode(const SharedKeyExternalIDs& ids, std::string_view encodedPayload) const override {
        return _formatter(ids,
                          Serialization::SerializationUtil::DeserializeFromBase64<TPayload>(encodedPayload, false));
    }
    std::string ToString() const override {
        return "SharedKey<" + std::string(TypeOf<TPayload>().Name()) + ">: " + PersistenceID().Name();
    }

private:
    Formatter _formatter;
};

class SharedKeyRegistry {
public:
    void Add(const ISharedKey& key) { _keys.Add(key.UniqueID(), &key); } // throws if the id is already registered
    const ISharedKey* Find(int32_t uniqueID) const {
        const ISharedKey* const* key = _keys.Find(uniqueID);
        return key ? *key : nullptr;
    }
    const ISharedKey& operator[](int32_t uniqueID) const { return *_keys.At(uniqueID); }
    int32_t Count() const { return _keys.Count(); }
    auto begin() const { return _keys.begin(); } // pairs of id and key
    auto end() const { return _keys.end(); }

private:
    Dictionary<int32_t, const ISharedKey*> _keys;
};

} // namespace Brackwen::Sim
