#pragma once
// Provides the content that an expression refers to by its path, as in "@p{resources.gold}.Icon". The content may be
// created or loaded after the expression.
#include "content/Names.h"
#include "content/ProtoRef.h"
#include "expressions/nodes/LiteralExpression.h"

namespace Brackwen::Sim::Proto {

class DelayedProtoLiteralProvider : public Object, public Express::IDelayedLiteralProvider {
public:
    static void Describe(DescriptionOf<DelayedProtoLiteralProvider>& type);

    DelayedProtoLiteralProvider() = default;
    DelayedProtoLiteralProvider(std::string protoPath, const AnyProtoRef& proto)
        : _protoPath(std::move(protoPath)), _proto(proto.ProtoID(), proto.Entry()) {}

    bool IsRuntimeOnly() const override { return true; }
    Value GetValue() const override { return _proto.Proto(); }
    const Type* ValueType() const override { return _proto.Entry() ? _proto.Entry()->ProtoType() : nullptr; }
    std::string ToString() const override;

private:
    std::string _protoPath; // empty after deserialization
    ProtoRef<ProtoIdentifiable> _proto;
};

} // namespace Brackwen::Sim::Proto
