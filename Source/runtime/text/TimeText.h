#pragma once
// The text forms of points in time and of time spans: what TextOf(time, style) writes, and how to parse it.
//
//     TextOf(now)                            // "03/04/2021 05:06:07"
//     TextOf(now, "yyyy-MM-dd HH:mm:ss")     // "2021-03-04 05:06:07"
//     TextOf(now, "D", culture)              // "jeudi 4 mars 2021"
//     TextOf(span)                           // "1.02:03:04.5000000": [-][d.]hh:mm:ss[.fffffff]
//     TextOf(span, "m'm 's's'")              // "3m 4s"
//     DateTime end = Parse<DateTime>("2021-03-04 05:06:07Z");
//
// One letter names a standard form: d D short and long date, t T short and long time, f F long date with short or long
// time, g G short date with the same, m month and day, y month and year; alike in every culture are o (round trip), s
// (sortable), u (universal) and r (as in mail). Spans have c (the standard one), g and G. More letters are a pattern:
//
//     d dd ddd dddd   day, name of the day       h hh  hour of 12     H HH  hour of 24     tt  AM or PM
//     M MM MMM MMMM   month, its name            m mm  minute         s ss  second
//     y yy yyyy       year                       f to fffffff  fraction; F to FFFFFFF  without trailing zeros
//     z zz zzz K      offset from UTC            / and :  as the culture has them; 'text' "text" \x  as it is
#include "runtime/text/Culture.h"
#include "runtime/text/Parse.h"
#include "runtime/time/DateTime.h"

namespace Qz {

// Reads a time by a pattern of yyyy MM dd HH mm ss f… and other characters, which must match exactly. With a Z in the
// pattern the time is UTC. Throws FormatException if the text doesn't match.
DateTime ParseExact(std::string_view text, std::string_view pattern);

// These read a date with or without a time, in any of the usual ways: "2021-03-04T05:06:07.5Z", "3/4/2021 5:06 PM", "4
// Mar 2021 05:06 GMT", "2021-03-04 05:06 +02:00". If the month is a number, it comes before the day. The time is in UTC
// if the text has an offset from UTC, otherwise of unspecified kind.
template<> std::optional<DateTime> TryParse<DateTime>(std::string_view text);
template<> DateTime Parse<DateTime>(std::string_view text);

// These read [-][d.]hh:mm[:ss[.fffffff]], or a number of days alone.
template<> std::optional<TimeSpan> TryParse<TimeSpan>(std::string_view text);
template<> TimeSpan Parse<TimeSpan>(std::string_view text);

} // namespace Qz
