#include "slots/scripts/Patterns.h"

#include "slots/scripts/Interpreter.h"

#include <cctype>
#include <cstring>
#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

namespace {

constexpr size_t cNone = std::string_view::npos;
constexpr int cDeepest = 200, cMaxCaptures = 32;

// Matches a pattern at one position of a text. `s` is an offset in the text, and `p` is an offset in the pattern.
class Matcher {
public:
    Matcher(lua_State* lua, std::string_view text, std::string_view pattern)
        : _lua(lua), _text(text), _pattern(pattern) {}

    size_t Match(size_t s) { // returns the end of the match, or cNone
        _count = 0;
        return MatchFrom(s, 0);
    }
    // Pushes all captures, or the whole match if there are no captures. Returns the number of pushed values.
    int PushCaptures(size_t begin, size_t end) {
        const int count = std::max(_count, 1);
        luaL_checkstack(_lua, count, "too many captures");
        for (int i = 0; i < count; ++i) PushCapture(i, begin, end);
        return count;
    }
    int Count() const noexcept { return _count; }
    static constexpr int cWhole = -1;
    void PushCapture(int index, size_t begin, size_t end) {
        if (index >= _count && index > 0) luaL_error(_lua, "invalid capture index %%%d", index + 1);
        const bool isWhole = index == cWhole || index >= _count;
        const Capture capture = isWhole ? Capture{begin, end - begin, Kind::Closed} : _captures[index];
        if (capture.kind == Kind::Open) luaL_error(_lua, "unfinished capture");
        if (capture.kind == Kind::Position)
            lua_pushinteger(_lua, static_cast<lua_Integer>(capture.begin + 1));
        else
            lua_pushlstring(_lua, _text.data() + capture.begin, capture.length);
    }

private:
    enum class Kind : uint8_t { Open, Closed, Position };
    struct Capture {
        size_t begin, length;
        Kind kind;
    };

    size_t MatchFrom(size_t s, size_t p) {
        const struct Depth {
            int& depth;
            ~Depth() { --depth; }
        } depth{++_depth};
        if (_depth > cDeepest) luaL_error(_lua, "pattern too complex");
        for (;;) {
            Interpreter::CountWork(_lua, 1);
            if (p == _pattern.size()) return s;
            const char next = p + 1 < _pattern.size() ? _pattern[p + 1] : '\0';
            switch (_pattern[p]) {
            case '(': return next == ')' ? BeginCapture(s, p + 2, Kind::Position) : BeginCapture(s, p + 1, Kind::Open);
            case ')': return EndCapture(s, p + 1);
            case '$':
                if (p + 1 == _pattern.size()) return s == _text.size() ? s : cNone;
                break;
            case '%':
                if (next == 'b') {
                    if ((s = MatchBalanced(s, p + 2)) == cNone) return cNone;
                    p += 4;
                    continue;
                }
                if (next == 'f') {
                    p += 2;
                    if (p >= _pattern.size() || _pattern[p] != '[')
                        luaL_error(_lua, "missing '[' after '%%f' in pattern");
                    const size_t end = EndOfItem(p);
                    const auto at = [&](size_t i) { return i < _text.size() ? _text[i] : '\0'; };
                    if (IsInSet(s == 0 ? '\0' : at(s - 1), p, end - 1) || !IsInSet(at(s), p, end - 1)) return cNone;
                    p = end;
                    continue;
                }
                if (std::isdigit(static_cast<unsigned char>(next))) {
                    if ((s = MatchCapture(s, next)) == cNone) return cNone;
                    p += 2;
                    continue;
                }
                break;
            default: break;
            }
            const size_t end = EndOfItem(p);
            switch (end < _pattern.size() ? _pattern[end] : '\0') {
            case '?':
                if (MatchesItem(s, p, end))
                    if (const size_t found = MatchFrom(s + 1, end + 1); found != cNone) return found;
                p = end + 1;
                continue;
            case '+': return MatchesItem(s, p, end) ? AsManyAsPossible(s + 1, p, end) : cNone;
            case '*': return AsManyAsPossible(s, p, end);
            case '-': return AsFewAsPossible(s, p, end);
            default:
                if (!MatchesItem(s, p, end)) return cNone;
                ++s;
                p = end;
            }
        }
    }

    size_t AsManyAsPossible(size_t s, size_t p, size_t end) {
        size_t count = 0;
        while (MatchesItem(s + count, p, end)) ++count;
        Interpreter::CountWork(_lua, static_cast<int64_t>(count));
        for (;; --count) {
            if (const size_t found = MatchFrom(s + count, end + 1); found != cNone) return found;
            if (count == 0) return cNone;
        }
    }
    size_t AsFewAsPossible(size_t s, size_t p, size_t end) {
        for (;; ++s) {
            if (const size_t found = MatchFrom(s, end + 1); found != cNone) return found;
            if (!MatchesItem(s, p, end)) return cNone;
        }
    }

    size_t BeginCapture(size_t s, size_t p, Kind kind) {
        if (_count >= cMaxCaptures) luaL_error(_lua, "too many captures");
        _captures[_count++] = {s, 0, kind};
        const size_t found = MatchFrom(s, p);
        if (found == cNone) --_count;
        return found;
    }
    size_t EndCapture(size_t s, size_t p) {
        int open = _count - 1;
        while (open >= 0 && _captures[open].kind != Kind::Open) --open;
        if (open < 0) luaL_error(_lua, "invalid pattern capture");
        Capture& capture = _captures[open];
        capture = {capture.begin, s - capture.begin, Kind::Closed};
        const size_t found = MatchFrom(s, p);
        if (found == cNone) capture.kind = Kind::Open;
        return found;
    }
    size_t MatchCapture(size_t s, char digit) { // matches a repetition of the captured text
        const int index = digit - '1';
        if (index < 0 || index >= _count || _captures[index].kind != Kind::Closed)
            luaL_error(_lua, "invalid capture index %%%d", index + 1);
        const std::string_view captured = _text.substr(_captures[index].begin, _captures[index].length);
        return _text.substr(s).starts_with(captured) ? s + captured.size() : cNone;
    }
    size_t MatchBalanced(size_t s, size_t p) {
        if (p + 1 >= _pattern.size()) luaL_error(_lua, "malformed pattern (missing arguments to '%%b')");
        if (s >= _text.size() || _text[s] != _pattern[p]) return cNone;
        for (int open = 1; ++s < _text.size();) {
            Interpreter::CountWork(_lua, 1);
            if (_text[s] == _pattern[p + 1]) {
                if (--open == 0) return s + 1;
            } else if (_text[s] == _pattern[p]) {
                ++open;
            }
        }
        return cNone;
    }

    // Returns the end of the item at `p`. An item is a character, a class such as %d, or a set in brackets.
    size_t EndOfItem(size_t p) {
        if (_pattern[p++] == '%') {
            if (p == _pattern.size()) luaL_error(_lua, "malformed pattern (ends with '%%')");
            return p + 1;
        }
        if (_pattern[p - 1] != '[') return p;
        if (p < _pattern.size() && _pattern[p] == '^') ++p;
        do { // the first character belongs to the set, even if it is ']'
            if (p == _pattern.size()) luaL_error(_lua, "malformed pattern (missing ']')");
            if (_pattern[p++] == '%' && p < _pattern.size()) ++p;
        } while (p == _pattern.size() || _pattern[p] != ']');
        return p + 1;
    }

    bool MatchesItem(size_t s, size_t p, size_t end) const {
        if (s >= _text.size()) return false;
        switch (_pattern[p]) {
        case '.': return true;
        case '%': return IsInClass(_text[s], _pattern[p + 1]);
        case '[': return IsInSet(_text[s], p, end - 1);
        default: return _pattern[p] == _text[s];
        }
    }
    bool IsInSet(char letter, size_t p, size_t last) const { // `p` and `last` are the offsets of the brackets
        Interpreter::CountWork(_lua, static_cast<int64_t>((last - p) / 8));
        const auto code = [](char c) { return static_cast<unsigned char>(c); };
        const bool resultIfListed = _pattern[p + 1] != '^';
        if (!resultIfListed) ++p;
        while (++p < last) {
            if (_pattern[p] == '%') {
                if (IsInClass(letter, _pattern[++p])) return resultIfListed;
            } else if (_pattern[p + 1] == '-' && p + 2 < last) {
                p += 2;
                if (code(_pattern[p - 2]) <= code(letter) && code(letter) <= code(_pattern[p])) return resultIfListed;
            } else if (_pattern[p] == letter) {
                return resultIfListed;
            }
        }
        return !resultIfListed;
    }
    static bool IsInClass(char letter, char name) {
        static constexpr std::pair<char, int (*)(int)> cClasses[] = {
            {'a', std::isalpha}, {'c', std::iscntrl}, {'d', std::isdigit}, {'g', std::isgraph}, {'l', std::islower},
            {'p', std::ispunct}, {'s', std::isspace}, {'u', std::isupper}, {'w', std::isalnum}, {'x', std::isxdigit}};
        const auto lower = static_cast<char>(std::tolower(static_cast<unsigned char>(name)));
        for (const auto& [known, isIn] : cClasses)
            if (known == lower) return (isIn(static_cast<unsigned char>(letter)) != 0) == (name == lower);
        return letter == name;
    }

    lua_State* const _lua;
    const std::string_view _text, _pattern;
    Capture _captures[cMaxCaptures];
    int _count = 0, _depth = 0;
};

std::string_view TextAt(lua_State* lua, int at) {
    size_t length = 0;
    const char* text = luaL_checklstring(lua, at, &length);
    return {text, length};
}

// Converts a start position from a script to an offset: 1 is the first character, and -1 is the last one.
size_t StartOffset(lua_State* lua, int at, std::string_view text) {
    const lua_Integer first = luaL_optinteger(lua, at, 1);
    if (first > 0) return static_cast<size_t>(first - 1);
    const auto size = static_cast<lua_Integer>(text.size());
    return first == 0 || first < -size ? 0 : static_cast<size_t>(size + first);
}

int PushNothing(lua_State* lua) {
    luaL_pushfail(lua);
    return 1;
}

int FindOrMatch(lua_State* lua, bool isFind) {
    const std::string_view text = TextAt(lua, 1);
    std::string_view pattern = TextAt(lua, 2);
    const size_t first = StartOffset(lua, 3, text);
    if (first > text.size()) return PushNothing(lua);
    if (isFind && (lua_toboolean(lua, 4) || pattern.find_first_of("^$*+?.([%-") == cNone)) {
        Interpreter::CountWork(lua, static_cast<int64_t>((text.size() - first) / 64));
        const void* found = memmem(text.data() + first, text.size() - first, pattern.data(), pattern.size());
        if (!found) return PushNothing(lua);
        const auto place = static_cast<const char*>(found) - text.data();
        lua_pushinteger(lua, place + 1);
        lua_pushinteger(lua, place + static_cast<lua_Integer>(pattern.size()));
        return 2;
    }
    const bool isAnchored = pattern.starts_with('^');
    if (isAnchored) pattern.remove_prefix(1);
    Matcher matcher(lua, text, pattern);
    for (size_t s = first; s <= text.size(); ++s) {
        const size_t end = matcher.Match(s);
        if (end == cNone && !isAnchored) continue;
        if (end == cNone) break;
        if (!isFind) return matcher.PushCaptures(s, end);
        lua_pushinteger(lua, static_cast<lua_Integer>(s + 1));
        lua_pushinteger(lua, static_cast<lua_Integer>(end));
        return 2 + (matcher.Count() > 0 ? matcher.PushCaptures(s, end) : 0);
    }
    return PushNothing(lua);
}

// The iterator function that string.gmatch returns. Its upvalues are the text, the pattern, the offset at which to
// continue, and the end of the last match.
int NextMatch(lua_State* lua) {
    const std::string_view text = TextAt(lua, lua_upvalueindex(1));
    Matcher matcher(lua, text, TextAt(lua, lua_upvalueindex(2)));
    const lua_Integer last = lua_tointeger(lua, lua_upvalueindex(4));
    for (auto s = static_cast<size_t>(lua_tointeger(lua, lua_upvalueindex(3))); s <= text.size(); ++s) {
        const size_t end = matcher.Match(s);
        if (end == cNone || static_cast<lua_Integer>(end) == last) continue;
        for (const int place : {3, 4}) {
            lua_pushinteger(lua, static_cast<lua_Integer>(end));
            lua_replace(lua, lua_upvalueindex(place));
        }
        return matcher.PushCaptures(s, end);
    }
    return 0;
}

// Adds the replacement string to `made`. In this string, %1 to %9 stand for captures, and %0 stands for the whole
// match.
void AddReplacementString(lua_State* lua, luaL_Buffer& made, Matcher& matcher, size_t s, size_t end) {
    const std::string_view replacement = TextAt(lua, 3);
    for (size_t i = 0; i < replacement.size(); ++i) {
        if (replacement[i] != '%') {
            luaL_addchar(&made, replacement[i]);
            continue;
        }
        const char name = ++i < replacement.size() ? replacement[i] : '\0';
        if (name == '%') {
            luaL_addchar(&made, name);
        } else if (std::isdigit(static_cast<unsigned char>(name))) {
            matcher.PushCapture(name == '0' ? Matcher::cWhole : name - '1', s, end);
            luaL_addvalue(&made);
        } else {
            luaL_error(lua, "invalid use of '%%' in replacement string");
        }
    }
}

// Adds the replacement for a match to `made`, or the match itself if the script's function or table has no replacement
// for it.
void AddReplacement(lua_State* lua, luaL_Buffer& made, Matcher& matcher, size_t s, size_t end) {
    if (lua_type(lua, 3) == LUA_TFUNCTION) {
        lua_pushvalue(lua, 3);
        lua_call(lua, matcher.PushCaptures(s, end), 1);
    } else if (lua_type(lua, 3) == LUA_TTABLE) {
        matcher.PushCapture(0, s, end);
        lua_gettable(lua, 3);
    } else {
        return AddReplacementString(lua, made, matcher, s, end);
    }
    if (!lua_toboolean(lua, -1)) {
        lua_pop(lua, 1);
        matcher.PushCapture(Matcher::cWhole, s, end);
    } else if (!lua_isstring(lua, -1)) {
        luaL_error(lua, "invalid replacement value (a %s)", luaL_typename(lua, -1));
    }
    luaL_addvalue(&made);
}

} // namespace

int FindPattern(lua_State* lua) { return FindOrMatch(lua, true); }
int MatchPattern(lua_State* lua) { return FindOrMatch(lua, false); }

int IteratePattern(lua_State* lua) {
    const std::string_view text = TextAt(lua, 1);
    TextAt(lua, 2);
    const size_t first = std::min(StartOffset(lua, 3, text), text.size() + 1);
    lua_settop(lua, 2);
    lua_pushinteger(lua, static_cast<lua_Integer>(first));
    lua_pushinteger(lua, -1);
    lua_pushcclosure(lua, &NextMatch, 4);
    return 1;
}

int ReplacePattern(lua_State* lua) {
    const std::string_view text = TextAt(lua, 1);
    std::string_view pattern = TextAt(lua, 2);
    const int kind = lua_type(lua, 3);
    luaL_argexpected(lua, kind == LUA_TNUMBER || kind == LUA_TSTRING || kind == LUA_TFUNCTION || kind == LUA_TTABLE, 3,
                     "string/function/table");
    const lua_Integer max = luaL_optinteger(lua, 4, static_cast<lua_Integer>(text.size() + 1));
    const bool isAnchored = pattern.starts_with('^');
    if (isAnchored) pattern.remove_prefix(1);
    Matcher matcher(lua, text, pattern);
    luaL_Buffer made; // allocated by Lua, so it counts as the script's memory
    luaL_buffinit(lua, &made);
    lua_Integer count = 0;
    size_t s = 0, last = cNone;
    while (count < max) {
        const size_t end = matcher.Match(s);
        if (end != cNone && end != last) {
            ++count;
            AddReplacement(lua, made, matcher, s, end);
            s = last = end;
        } else if (s < text.size()) {
            luaL_addchar(&made, text[s++]);
        } else {
            break;
        }
        if (isAnchored) break;
    }
    luaL_addlstring(&made, text.data() + s, text.size() - s);
    luaL_pushresult(&made);
    lua_pushinteger(lua, count);
    return 2;
}

} // namespace ZodaDerira2
