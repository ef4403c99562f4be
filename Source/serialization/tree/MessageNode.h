#pragma once
// A hierarchical report. ToString() formats it as an indented list.
//
//     MessageNode report("Player");
//     report.Add("5 coins");
//     report.Add(MessageNode("cards", {"2", "3"}));
#include <string>
#include <vector>

namespace Qz::Serialization {

class MessageNode {
public:
    explicit MessageNode(std::string context, std::vector<std::string> messages = {})
        : _context(std::move(context)), _messages(std::move(messages)) {}

    const std::string& Context() const noexcept { return _context; } // the heading; may be empty
    const std::vector<std::string>& Messages() const noexcept { return _messages; }
    const std::vector<MessageNode>& Nodes() const noexcept { return _nodes; }

    void Add(std::string message) { _messages.push_back(std::move(message)); }
    void Add(MessageNode node) { _nodes.push_back(std::move(node)); }

    std::string ToString() const;

private:
    void BuildString(std::string& text, const std::string& indent) const;

    std::string _context;
    std::vector<std::string> _messages;
    std::vector<MessageNode> _nodes;
};

} // namespace Qz::Serialization
