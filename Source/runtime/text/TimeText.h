#pragma once
// Formats and parses dates, times and time spans.
//
//     TextOf(now)                            // "03/04/2021 05:06:07"
//     TextOf(now, "yyyy-MM-dd HH:mm:ss")     // "2021-03-04 05:06:07"
//     TextOf(now, "D", culture)              // "jeudi 4 mars 2021"
//     TextOf(span)                           // "1.02:03:04.5000000": [-][d.]hh:mm:ss[.fffffff]
//     TextOf(span, "m'm 's's'")              // "3m 4s"
//     DateTime end = Parse<DateTime>("2021-03-04 05:06:07Z");
//
// A single letter selects a standard format: d and D are the short and long date, t and T the short and long time, f
// and F the long date with a short or long time, g and G the short date with a short or long time, m the month and day,
// y the month and year. The formats o (round trip), s (sortable), u (universal) and r (as in e-mail) are the same in
// every culture. Time spans have the formats c (the default), g and G. Longer strings are patterns:
//
//     d dd ddd dddd   day, name of the day       h hh  hour of 12     H HH  hour of 24     tt  AM or PM
//     M MM MMM MMMM   month, its name            m mm  minute         s ss  second
//     y yy yyyy       year                       f to fffffff  fraction; F to FFFFFFF  without trailing zeros
//     z zz zzz K      offset from UTC            /  the culture's date separator; 'text' "text" \x  literal text
#include "runtime/text/Culture.h"
#include "runtime/text/Parse.h"
#include "runtime/time/DateTime.h"

namespace Qz {

// Parses a time with a pattern of yyyy, MM, dd, HH, mm, ss and f…. All other characters must match exactly. If the
// pattern contains a Z, the time is in UTC. Throws FormatException if the text doesn't match.
DateTime ParseExact(std::string_view text, std::string_view pattern);

// Parses a date with or without a time, in any common format: "2021-03-04T05:06:07.5Z", "3/4/2021 5:06 PM", "4 Mar 2021
// 05:06 GMT", "2021-03-04 05:06 +02:00". A numeric month must come before the day. The result is in UTC if the text has
// an offset from UTC. Otherwise, its kind is unspecified.
template<> std::optional<DateTime> TryParse<DateTime>(std::string_view text);
template<> DateTime Parse<DateTime>(std::string_view text);

// Parses [-][d.]hh:mm[:ss[.fffffff]], or just a number of days.
template<> std::optional<TimeSpan> TryParse<TimeSpan>(std::string_view text);
template<> TimeSpan Parse<TimeSpan>(std::string_view text);

} // namespace Qz
