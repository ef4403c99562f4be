#include "screens/BuiltInLocStrings.h"

#include "content/Names.h"

namespace Brackwen::Client {

// The strings are constructed before main(), and so before any translation table is loaded.
#define QZ_DEFINE_STRING(NAME, TEXT)                                                                                   \
    const Ref<LocalizedString> BuiltInLocStrings::NAME = LocalizedString::CreateFromRaw(TEXT);
QZ_BUILT_IN_STRINGS(QZ_DEFINE_STRING)
#undef QZ_DEFINE_STRING

void BuiltInLocStrings::SynchronizeStrings() {
#define QZ_SYNCHRONIZE_STRING(NAME, TEXT) NAME->SynchronizeString();
    QZ_BUILT_IN_STRINGS(QZ_SYNCHRONIZE_STRING)
#undef QZ_SYNCHRONIZE_STRING
}

} // namespace Brackwen::Client
