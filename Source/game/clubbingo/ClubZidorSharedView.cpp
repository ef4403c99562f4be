#include "game/clubbingo/ClubZidorSharedView.h"

#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "game/zidor/cards/ZidorCardData.h"
#include "runtime/text/TimeText.h"
#include "serialization/Markup.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

QZ_ENUMERATION(ZidorCardCellState, uncalled, called, daubed)
QZ_SERIALIZED_RECORD(ClubZidorBall, Value, CellCallerID)
QZ_SERIALIZED_RECORD(ClubZidorCell, CellState, CellValue, CallerId)
QZ_SERIALIZED_RECORD(ClubZidorMember, Qzid, Contribution, Blackouts, LastSeenBallsCalledTotal, LastSessionTime,
                     ZidorCard, AvailableBalls, PortraitID, BadgeID, FrameID)
QZ_RECORD(ClubZidorSharedView, LastReset, BallsCalledSinceLastReset, BallCalls, ClubMemberData, PreviousGame_LastReset,
          PreviousGame_MemberContributions, PreviousGame_MemberBlackouts)

void ClubZidorCard::Describe(DescriptionOf<ClubZidorCard>& type) {
    using Self = ClubZidorCard;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, ClubZidorCells)
    QZ_EACH(QZ_METHOD, HasBlackedOut, DoesBallCallBlackOutForClubZidor)
}

template<class T> static T NumberIn(const JsonValue& json, std::string_view key) {
    const auto* object = json.TryAs<JsonObject>();
    return object ? TryGetValueAs<T>(*object, key).value_or(0) : 0;
}
static DateTime TimeIn(const JsonObject& json, std::string_view key) {
    return TryParse<DateTime>(GetAndConvert<std::string>(json, key, "")).value_or(DateTime());
}
template<class List, class Read> static void ReadEach(const JsonValue& json, List& list, const Read& read) {
    if (const auto* items = json.TryAs<JsonArray>())
        for (const JsonValue& item : *items) list.push_back(read(item));
}
template<class List> static JsonArray EachAsJson(const List& list) {
    JsonArray json;
    for (const auto& item : list) json.Add(item.ToJson());
    return json;
}

ClubZidorBall ClubZidorBall::FromJson(const JsonValue& json) {
    return {NumberIn<int32_t>(json, "Value"), NumberIn<int64_t>(json, "CallerID")};
}

ClubZidorCard::ClubZidorCard(const Vintrel::Sim::ZidorSim::ZidorCardData& card) : ClubZidorCard() {
    const auto& spaces = card.Spaces();
    for (size_t index = 0; index < std::min(spaces.size(), ClubZidorCells.size()); ++index)
        if (spaces[index]) ClubZidorCells[index].CellValue = spaces[index]->Value();
}

ClubZidorCard::ClubZidorCard(const JsonValue& json) {
    if (!json["Cells"].Is<JsonArray>()) QzLogger::LogError("ClubZidorCard", "Failed to parse Cells in JSON");
    std::vector<ClubZidorCell> cells;
    ReadEach(json["Cells"], cells, [](const JsonValue& cell) {
        return ClubZidorCell{static_cast<ZidorCardCellState>(NumberIn<int32_t>(cell, "CellState")),
                             NumberIn<int32_t>(cell, "CellValue"), NumberIn<int64_t>(cell, "CallerId")};
    });
    ClubZidorCells = Array<ClubZidorCell>(cells.begin(), cells.end());
}

JsonObject ClubZidorCard::ToJson() const {
    JsonArray cells;
    for (const ClubZidorCell& cell : ClubZidorCells)
        cells.Add(JsonObject{{"CellState", static_cast<int32_t>(cell.CellState)},
                             {"CellValue", cell.CellValue},
                             {"CallerId", cell.CallerId}});
    return {{"Cells", cells}};
}

bool ClubZidorCard::DoesBallCallBlackOutForClubZidor(int32_t calledBall) const {
    return std::ranges::all_of(ClubZidorCells, [&](const ClubZidorCell& cell) {
        return cell.CellState != ZidorCardCellState::uncalled || (calledBall != 0 && cell.CellValue == calledBall);
    });
}

JsonObject ClubZidorMember::ToJson() const {
    if (Qzid == 0) return {};
    JsonObject json{{"qzid", Qzid},
                    {"Contribution", Contribution},
                    {"Blackouts", Blackouts},
                    {"LastSeenBallsCalledTotal", LastSeenBallsCalledTotal},
                    {"LastSessionTime", TextOf(LastSessionTime)}};
    if (ZidorCard) json.Set("ZidorCard", ZidorCard->ToJson());
    json.Set("ClubZidorBall", EachAsJson(AvailableBalls));
    json.Set("PortraitID", PortraitID);
    json.Set("BadgeId", BadgeID);
    json.Set("FrameId", FrameID);
    return json;
}

ClubZidorMember ClubZidorMember::FromJson(const JsonObject& json) {
    ClubZidorMember member;
    member.Qzid = GetAndConvert<int64_t>(json, "qzid", 0);
    member.Contribution = GetAndConvert<int32_t>(json, "Contribution", 0);
    member.Blackouts = GetAndConvert<int32_t>(json, "Blackouts", 0);
    member.LastSeenBallsCalledTotal = GetAndConvert<int32_t>(json, "LastSeenBallsCalledTotal", 0);
    member.LastSessionTime = TimeIn(json, "LastSessionTime");
    if (json.Contains("ZidorCard")) member.ZidorCard = New<ClubZidorCard>(json["ZidorCard"]);
    ReadEach(json["ClubZidorBall"], member.AvailableBalls, &ClubZidorBall::FromJson);
    member.PortraitID = GetAndConvert<std::string>(json, "PortraitID", "");
    member.BadgeID = GetAndConvert<std::string>(json, "BadgeId", "");
    member.FrameID = GetAndConvert<std::string>(json, "FrameId", "");
    return member;
}

static ClubZidorSharedView::CountsByMember ReadCounts(const JsonValue& json) {
    ClubZidorSharedView::CountsByMember counts;
    if (const auto* members = json.TryAs<JsonObject>())
        for (const auto& [id, count] : *members) counts.Add(Parse<int64_t>(id), GetAndConvert<int32_t>(*members, id));
    return counts;
}
static JsonObject ToJson(const ClubZidorSharedView::CountsByMember& counts) {
    JsonObject json;
    for (const auto& [id, count] : counts) json.Set(std::to_string(id), count);
    return json;
}

ClubZidorSharedView::ClubZidorSharedView(const JsonValue& value) {
    const auto& json = value.As<JsonObject>();
    LastReset = TimeIn(json, "LastReset");
    BallsCalledSinceLastReset = GetAndConvert<int32_t>(json, "BallsCalledSinceLastReset", 0);
    ReadEach(json["CalledBallCalls"], BallCalls, &ClubZidorBall::FromJson);
    if (const auto* members = json["ClubMembers"].TryAs<JsonObject>())
        for (const auto& [id, entry] : *members) {
            if (entry.IsNull()) {
                QzLogger::LogError("ClubZidorSharedView", "Failed to deserialize ZedoZoriVeriza JSON:\n{0}",
                                   entry.ToJson());
                continue;
            }
            ClubZidorMember member = ClubZidorMember::FromJson(entry.As<JsonObject>());
            const int64_t qzid = member.Qzid;
            ClubMemberData.Add(qzid, std::move(member));
        }
    PreviousGame_LastReset = TimeIn(json, "PreviousGame_LastReset");
    PreviousGame_MemberContributions = ReadCounts(json["PreviousGame_MemberContributions"]);
    PreviousGame_MemberBlackouts = ReadCounts(json["PreviousGame_MemberBlackouts"]);
    _version = GetAndConvert<int32_t>(json, "version", 0);
}

JsonObject ClubZidorSharedView::ToJson() const {
    JsonObject members;
    for (const auto& [id, member] : ClubMemberData) members.Set(std::to_string(id), member.ToJson());
    return {{"BallsCalledSinceLastReset", BallsCalledSinceLastReset},
            {"CalledBallCalls", EachAsJson(BallCalls)},
            {"LastReset", TextOf(LastReset)},
            {"ClubMembers", members},
            {"PreviousGame_LastReset", TextOf(PreviousGame_LastReset)},
            {"PreviousGame_MemberContributions", Meta::ToJson(PreviousGame_MemberContributions)},
            {"PreviousGame_MemberBlackouts", Meta::ToJson(PreviousGame_MemberBlackouts)},
            {"version", _version}};
}

} // namespace Brackwen::Sim::Meta
