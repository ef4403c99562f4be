#pragma once
// Local configuration files that developers put next to the game for testing. They override those of the service.
//
//     Assets/Config/CirraLocal/default/shop.json        // .lua for a script
#include "content/Names.h"
#include "runtime/objects/Ref.h"
#include "runtime/types/Type.h"

#include <string>

namespace Brackwen::Client {

class ICirraLocal {
public:
    virtual ~ICirraLocal() = default;
    virtual bool IsLocalConfig(const Type& kind, std::string_view configId) const = 0;
    // Throws IOException if the file can't be read, or is empty.
    virtual std::string LoadConfig(const Type& kind, std::string_view configId) const = 0;
};

class CirraLocal final : public Object, public ICirraLocal {
public:
    explicit CirraLocal(const std::string& environment = {});

    bool IsLocalConfig(const Type& kind, std::string_view configId) const override;
    std::string LoadConfig(const Type& kind, std::string_view configId) const override;

private:
    std::string GetLocalFilePath(const Type& kind, std::string_view configId) const;

    const std::string _folder;
};

// Disables local configurations.
class CirraNotLocal final : public Object, public ICirraLocal {
public:
    bool IsLocalConfig(const Type&, std::string_view) const override { return false; }
    std::string LoadConfig(const Type&, std::string_view) const override;
};

} // namespace Brackwen::Client
