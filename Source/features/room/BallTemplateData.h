#pragma once
// The display data of a called ball. BallTemplateData is the parameter of the UI actions "new_zidor_ball",
// "zidor_add_ball_start" and "zidor_add_ball_done".
#include <cstdint>
#include <string>

namespace Brackwen::Client {

enum class ZidorGameType : int32_t { StandardMultiplayer, ClubZidor };

struct BallTemplateData {
    std::string BallIcon; // image of the ball; if empty, the ball is hidden
    std::string ColumnLetter;
    int32_t NumberValue = 0;
    bool IsPowerball = false;
    ZidorGameType GameType = ZidorGameType::StandardMultiplayer;
    int32_t BallIndex = -1; // set only in club bingo
    std::string ColumnFontMaterial, NumberFontMaterial;

    bool Visible() const noexcept { return !BallIcon.empty(); }
};

} // namespace Brackwen::Client
