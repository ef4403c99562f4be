#pragma once
// Reads and writes persistent 64-bit numbers and flags in Preferences. They are stored as strings, such as "5000" and
// "True".
//
//     SetLong(*game.Stored, "LastBet", 5000);
//     int64_t bet = GetLong(*game.Stored, "LastBet", -1);
#include "engine/device/Preferences.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

int64_t GetLong(const Preferences& stored, std::string_view key, int64_t byDefault = 0);
void SetLong(Preferences& stored, std::string_view key, int64_t value);
bool GetBool(const Preferences& stored, std::string_view key, bool byDefault = false);
void SetBool(Preferences& stored, std::string_view key, bool value);

} // namespace ZodaDerira2
