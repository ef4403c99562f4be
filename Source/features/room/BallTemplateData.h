#pragma once
// A called ball as the screen shows it. The actions "new_zidor_ball", "zidor_add_ball_start" and "zidor_add_ball_done"
// carry one.
#include <cstdint>
#include <string>

namespace Brackwen::Client {

enum class ZidorGameType : int32_t { StandardMultiplayer, ClubZidor };

struct BallTemplateData {
    std::string BallIcon; // a picture; a ball without one isn't seen
    std::string ColumnLetter;
    int32_t NumberValue = 0;
    bool IsPowerball = false;
    ZidorGameType GameType = ZidorGameType::StandardMultiplayer;
    int32_t BallIndex = -1; // in games that number their balls
    std::string ColumnFontMaterial, NumberFontMaterial;

    bool Visible() const noexcept { return !BallIcon.empty(); }
};

} // namespace Brackwen::Client
