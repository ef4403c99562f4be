#include "runtime/types/Members.h"
#include "server/systems/DiagnosticGameSystem.h"

#include <gmock/gmock.h>

namespace Brackwen::Server {
namespace {

TEST(DiagnosticRecordTest, KeepsTheLatestLines) {
    // The stored record may be from a build that kept a different number of lines.
    const struct {
        int32_t size, written; // size of the stored ring buffer, and number of lines written to it
        int32_t first, last;   // first and last line that are left after another line was written
    } cCases[] = {{0, 0, 1, 1}, {50, 50, 2, 51}, {50, 7, 1, 8}, {20, 7, 1, 8}, {20, 27, 8, 28}, {80, 110, 62, 111}};
    const Type& type = TypeOf<DiagnosticRecord>();
    for (const auto& [size, written, first, last] : cCases) {
        const auto record = New<DiagnosticRecord>();
        Array<std::string> ring(static_cast<size_t>(size));
        for (int32_t line = 1; line <= written; ++line)
            ring[static_cast<size_t>((line - 1) % size)] = std::to_string(line);
        type.FindField("_circularHistoryLog")->Write(*record, Value(ring));
        type.FindField("_historyWriteIdx")->Write(*record, Value(size ? written % size : 0));
        record->LogToHistory(std::to_string(written + 1));
        const std::vector<std::string> lines = record->HistoryLog();
        ASSERT_EQ(lines.size(), static_cast<size_t>(last - first + 1)) << size;
        EXPECT_EQ(lines.front(), std::to_string(first));
        EXPECT_EQ(lines.back(), std::to_string(last));
    }
}

TEST(DiagnosticRecordTest, LogsDespiteAnInvalidWriteIndex) {
    const auto record = New<DiagnosticRecord>();
    for (const int32_t index : {-1, 50, INT32_MIN}) {
        TypeOf<DiagnosticRecord>().FindField("_historyWriteIdx")->Write(*record, Value(index));
        record->LogToHistory("next");
        EXPECT_THAT(record->HistoryLog(), testing::Contains("next"));
    }
}

} // namespace
} // namespace Brackwen::Server
