#include "engine/device/Notices.h"

#include <cstdlib>
#include <gio/gio.h>

namespace Qz::Engine {

bool CanShowNotices() {
    const char* const bus = std::getenv("DBUS_SESSION_BUS_ADDRESS");
    return bus && *bus;
}

// The connection stays open, because the notification is sent asynchronously, and the service that shows it may have to
// start first.
void ShowNotice(const char* title, const char* message) {
    GDBusConnection* const bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
    if (!bus) return;
    g_dbus_connection_set_exit_on_close(bus, FALSE);
    GVariantBuilder actions, hints;
    g_variant_builder_init(&actions, G_VARIANT_TYPE("as"));
    g_variant_builder_init(&hints, G_VARIANT_TYPE("a{sv}"));
    constexpr guint32 cNew = 0;
    constexpr gint32 cUsualTime = -1;
    g_dbus_connection_call(
        bus, "org.freedesktop.Notifications", "/org/freedesktop/Notifications", "org.freedesktop.Notifications",
        "Notify", g_variant_new("(susssasa{sv}i)", "bingo", cNew, "", title, message, &actions, &hints, cUsualTime),
        nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr, nullptr);
}

} // namespace Qz::Engine
