#include "serialization/tree/MessageNode.h"

namespace Qz::Serialization {

std::string MessageNode::ToString() const {
    std::string text;
    BuildString(text, {});
    return text;
}

void MessageNode::BuildString(std::string& text, const std::string& indent) const {
    if (!_context.empty()) text += indent + "- " + _context + '\n';
    for (const std::string& message : _messages) text += indent + "  - " + message + '\n';
    for (const MessageNode& node : _nodes) node.BuildString(text, indent + "    ");
}

} // namespace Qz::Serialization
