#include "runtime/text/Culture.h"

#include <cstdlib>
#include <utility>

namespace Qz {

namespace {

constexpr Culture cInvariant{
    .name = "",
    .decimalSeparator = ".",
    .groupSeparator = ",",
    .percentPattern = "n %",
    .currencyPattern = "¤n",
    .months = {"January", "February", "March", "April", "May", "June", "July", "August", "September", "October",
               "November", "December"},
    .shortMonths = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"},
    .days = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"},
    .shortDays = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"},
    .dateSeparator = "/",
    .shortDate = "MM/dd/yyyy",
    .longDate = "dddd, dd MMMM yyyy",
    .shortTime = "HH:mm",
    .longTime = "HH:mm:ss",
    .monthDay = "MMMM dd",
    .yearMonth = "yyyy MMMM",
};

constexpr Culture MakeEnglish() {
    Culture english = cInvariant;
    english.name = "en-US";
    english.percentPattern = "n%";
    english.currencyPattern = "$n";
    english.shortDate = "M/d/yyyy";
    english.longDate = "dddd, MMMM d, yyyy";
    english.shortTime = "h:mm tt";
    english.longTime = "h:mm:ss tt";
    english.monthDay = "MMMM d";
    english.yearMonth = "MMMM yyyy";
    return english;
}

constexpr std::array cCultures{
    MakeEnglish(),
    Culture{
        .name = "fr-FR",
        .decimalSeparator = ",",
        .groupSeparator = "\u00A0",
        .percentPattern = "n\u00A0%",
        .currencyPattern = "n\u00A0€",
        .months = {"janvier", "février", "mars", "avril", "mai", "juin", "juillet", "août", "septembre", "octobre",
                   "novembre", "décembre"},
        .shortMonths = {"janv.", "févr.", "mars", "avr.", "mai", "juin", "juil.", "août", "sept.", "oct.", "nov.",
                        "déc."},
        .days = {"dimanche", "lundi", "mardi", "mercredi", "jeudi", "vendredi", "samedi"},
        .shortDays = {"dim.", "lun.", "mar.", "mer.", "jeu.", "ven.", "sam."},
        .dateSeparator = "/",
        .shortDate = "dd/MM/yyyy",
        .longDate = "dddd d MMMM yyyy",
        .shortTime = "HH:mm",
        .longTime = "HH:mm:ss",
        .monthDay = "d MMMM",
        .yearMonth = "MMMM yyyy",
    },
    Culture{
        .name = "it-IT",
        .decimalSeparator = ",",
        .groupSeparator = ".",
        .percentPattern = "n%",
        .currencyPattern = "n\u00A0€",
        .months = {"gennaio", "febbraio", "marzo", "aprile", "maggio", "giugno", "luglio", "agosto", "settembre",
                   "ottobre", "novembre", "dicembre"},
        .shortMonths = {"gen", "feb", "mar", "apr", "mag", "giu", "lug", "ago", "set", "ott", "nov", "dic"},
        .days = {"domenica", "lunedì", "martedì", "mercoledì", "giovedì", "venerdì", "sabato"},
        .shortDays = {"dom", "lun", "mar", "mer", "gio", "ven", "sab"},
        .dateSeparator = "/",
        .shortDate = "dd/MM/yyyy",
        .longDate = "dddd d MMMM yyyy",
        .shortTime = "HH:mm",
        .longTime = "HH:mm:ss",
        .monthDay = "d MMMM",
        .yearMonth = "MMMM yyyy",
    },
    Culture{
        .name = "de-DE",
        .decimalSeparator = ",",
        .groupSeparator = ".",
        .percentPattern = "n\u00A0%",
        .currencyPattern = "n\u00A0€",
        .months = {"Januar", "Februar", "März", "April", "Mai", "Juni", "Juli", "August", "September", "Oktober",
                   "November", "Dezember"},
        .shortMonths = {"Jan", "Feb", "Mär", "Apr", "Mai", "Jun", "Jul", "Aug", "Sep", "Okt", "Nov", "Dez"},
        .days = {"Sonntag", "Montag", "Dienstag", "Mittwoch", "Donnerstag", "Freitag", "Samstag"},
        .shortDays = {"So", "Mo", "Di", "Mi", "Do", "Fr", "Sa"},
        .dateSeparator = ".",
        .shortDate = "dd.MM.yyyy",
        .longDate = "dddd, d. MMMM yyyy",
        .shortTime = "HH:mm",
        .longTime = "HH:mm:ss",
        .monthDay = "d. MMMM",
        .yearMonth = "MMMM yyyy",
    },
    Culture{
        .name = "es-ES",
        .decimalSeparator = ",",
        .groupSeparator = ".",
        .percentPattern = "n\u00A0%",
        .currencyPattern = "n\u00A0€",
        .months = {"enero", "febrero", "marzo", "abril", "mayo", "junio", "julio", "agosto", "septiembre", "octubre",
                   "noviembre", "diciembre"},
        .shortMonths = {"ene", "feb", "mar", "abr", "may", "jun", "jul", "ago", "sep", "oct", "nov", "dic"},
        .days = {"domingo", "lunes", "martes", "miércoles", "jueves", "viernes", "sábado"},
        .shortDays = {"dom", "lun", "mar", "mié", "jue", "vie", "sáb"},
        .dateSeparator = "/",
        .shortDate = "dd/MM/yyyy",
        .longDate = "dddd, d 'de' MMMM 'de' yyyy",
        .shortTime = "H:mm",
        .longTime = "H:mm:ss",
        .monthDay = "d 'de' MMMM",
        .yearMonth = "MMMM 'de' yyyy",
    },
};

thread_local const Culture* tScoped = nullptr;

const Culture& ReadDeviceCulture() noexcept {
    for (const char* variable : {"LC_ALL", "LANG"})
        if (const char* locale = std::getenv(variable); locale && *locale) return CultureOfLocale(locale);
    return cInvariant;
}

} // namespace

const Culture& InvariantCulture() noexcept { return cInvariant; }

const Culture& FindCulture(std::string_view name) noexcept {
    for (const Culture& culture : cCultures)
        if (culture.name == name) return culture;
    return cInvariant;
}

const Culture& CultureOfLocale(std::string_view locale) noexcept {
    const std::string_view language = locale.substr(0, locale.find_first_of("_-.@"));
    for (const Culture& culture : cCultures)
        if (culture.name.substr(0, 2) == language) return culture;
    return cInvariant;
}

const Culture& DeviceCulture() noexcept {
    static const Culture& sCulture = ReadDeviceCulture();
    return tScoped ? *tScoped : sCulture;
}

CultureScope::CultureScope(const Culture& culture) noexcept : _previous(std::exchange(tScoped, &culture)) {}
CultureScope::~CultureScope() { tScoped = _previous; }

} // namespace Qz
