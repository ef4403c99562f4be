#pragma once
// Stores values that one screen passes to another. They are kept until the client exits.
//
//     store->SetData(TemporaryDataStoreService::WAITING_FOR_CHECK_NEW_SEASON, true);
//     if (store->GetData<bool>(TemporaryDataStoreService::WAITING_FOR_CHECK_NEW_SEASON)) …
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Value.h"

namespace Brackwen::Client {

class TemporaryDataStoreService final : public Object {
public:
    // The price that the player paid for the current round.
    static constexpr const char* PREVIOUS_BET_SPEND_AMOUNT_DATA_KEY = "previous_bet_spend_amount_data_key";
    static constexpr const char* WAITING_FOR_CHECK_NEW_SEASON = "waiting_for_check_new_season";

    void SetData(const std::string& key, Value value) { _values[key] = std::move(value); }
    // Returns T() if there is no value. Throws InvalidCastException if the value has another type.
    template<class T> T GetData(const std::string& key) const {
        const Value* value = _values.Find(key);
        return value && !value->IsEmpty() ? value->As<T>() : T();
    }
    void ClearData(const std::string& key) { _values.Remove(key); }

private:
    Dictionary<std::string, Value> _values;
};

} // namespace Brackwen::Client
