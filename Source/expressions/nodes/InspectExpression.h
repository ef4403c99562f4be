#pragma once
// Reads a member: `coins`, `player.Position.x`, `quest?.Goal`. A chain of members is compiled into a single node.
#include "expressions/members/InspectionTableRegistry.h"
#include "expressions/members/MemberPath.h"
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

// The serialized form of a member path. Each step is an index in the InspectionTable of the previous step's type.
struct InspectionPath {
    struct Step {
        int32_t Index = 0;
        bool NullConditional = false;

        static void Describe(DescriptionOf<Step>& type);
    };

    Array<Step> _path;

    static void Describe(DescriptionOf<InspectionPath>& type);
};

class InspectExpression final : public Expression {
public:
    InspectExpression() = default;
    explicit InspectExpression(std::string key) : _key(std::move(key)) {}
    InspectExpression(Ref<Expression> root, std::string key, bool nullConditional)
        : _root(std::move(root)), _key(std::move(key)), _nullConditional(nullConditional) {}
    static void Describe(DescriptionOf<InspectExpression>& type);

    // Returns a compiled node that reads a member of the result of `root`. If `root` is already such a node, it is
    // extended.
    static Ref<InspectExpression> CreateCompiled(const Ref<Expression>& root, const std::string& name,
                                                 const FoundMember& member, bool nullConditional,
                                                 InspectionTableRegistry& registry);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    void Compute(const Context& context, void* result) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

    // Returns the method that invokes the delegate if this node reads a delegate, otherwise null.
    const Method* GetInvokeMethod() const noexcept { return _members.GetInvokeMethod(); }
    // Returns the value's offset in the context object if this node only reads one of its plain fields, otherwise -1.
    int32_t OffsetInContext() const noexcept;
    // Returns the getter if this node only calls a single getter of the context object that returns a plain value,
    // otherwise null.
    const Method* GetterOfContext() const noexcept;

private:
    void Bind(Binding& binding) override;
    void Add(const std::string& name, const FoundMember& member, bool nullConditional,
             InspectionTableRegistry& registry);
    // Returns a node that reads the member `name` of the result of `root`. If there is no such member, reports an error
    // and returns null.
    static Ref<Expression> Extend(ExpressionCompilationContext& compilation, Ref<Expression> root,
                                  const std::string& name, bool nullConditional);
    static Ref<Expression> ResolveFirstNames(ExpressionCompilationContext& compilation,
                                             std::span<const InspectExpression*>& names);

    int32_t _typeID = 0;
    Ref<Expression> _root;
    InspectionPath _inspectionPath;
    MemberPath _members;
    bool _startsAtContext = false;
    std::string _missingMember; // a member that the expression needs, but that no longer exists

    std::string _key; // the member's name; empty in a compiled node
    bool _nullConditional = false;
};

} // namespace Qz::Express
