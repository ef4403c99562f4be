#pragma once
// Reads a member: `coins`, `player.Position.x`, `quest?.Goal`. However long such a chain is, it becomes one node.
#include "expressions/members/InspectionTableRegistry.h"
#include "expressions/members/MemberPath.h"
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

// The stored form of a path of members. Each step is an index in the InspectionTable of the type that the previous step
// leads to.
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

    // Reads a member of the result of `root`. If `root` reads members itself, both become one node.
    static Ref<InspectExpression> CreateCompiled(const Ref<Expression>& root, const std::string& name,
                                                 const FoundMember& member, bool nullConditional,
                                                 InspectionTableRegistry& registry);

    ValueView Look(const Context& context, Value& scratch) const override;
    void Compute(const Context& context, void* result) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

    // Returns the method that calls the delegate if this node reads a delegate, otherwise null.
    const Method* Invoke() const noexcept { return _members.Invoke(); }
    // Returns the value's offset in the context's object if this node only reads a plain field, otherwise -1.
    int32_t OffsetInContext() const noexcept;
    // Returns the getter if this node only calls one getter of the context's object, for a plain value; otherwise null.
    const Method* GetterOfContext() const noexcept;

private:
    void Bind(Binding& binding) override;
    void Add(const std::string& name, const FoundMember& member, bool nullConditional,
             InspectionTableRegistry& registry);
    // Returns the node that reads `name` of the result of `root`. If there is no such member, returns null and reports
    // an error.
    static Ref<Expression> Extend(ExpressionCompilationContext& compilation, Ref<Expression> root,
                                  const std::string& name, bool nullConditional);
    static Ref<Expression> FindFirst(ExpressionCompilationContext& compilation,
                                     std::span<const InspectExpression*>& names);

    int32_t _typeID = 0;
    Ref<Expression> _root;
    InspectionPath _inspectionPath;
    MemberPath _members;
    bool _startsAtContext = false;
    std::string _missing; // the member that has been removed since the expression was stored

    std::string _key; // the member's name; empty in a compiled node
    bool _nullConditional = false;
};

} // namespace Qz::Express
