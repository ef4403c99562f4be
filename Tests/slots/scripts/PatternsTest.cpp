#include "slots/scripts/ScriptStage.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2::Testing {
namespace {

// Compares the results with those of Lua's own functions.
TEST(PatternsTest, ReturnTheSameResultsAsLua) {
    static constexpr const char* cCalls[] = {
        "find('hello world', 'o w')",
        "find('hello', 'l', 4)",
        "find('hello', 'l+')",
        "find('a.b', '.', 2, true)",
        "find('', '')",
        "find('abc', '', 10)",
        "find('abc', 'b', -2)",
        "find('key = value', '(%w+)%s*=%s*(%w+)')",
        "match('2024-12-24', '(%d+)-(%d+)-(%d+)')",
        "match('  trim  ', '^%s*(.-)%s*$')",
        "match('abc', '()b()')",
        "match('f(a(b)c)d', '%b()')",
        "match('THE (quick) fox', '%f[%a]%a+%f[%A]', 5)",
        "match('[]]', '[]]+')",
        "match('a-z', '[a%-z]+')",
        "match('x^y', '[%^y]')",
        "match('aXb', '%u')",
        "match('aaa', 'a-b')",
        "match('say \"hi\"', '([\"])(.-)%1')",
        "match('abc', '^b')",
        "match('caf\\xe9 9', '[^%w%s]')",
        "match('0x1F', '^0[xX](%x+)$')",
        "match('aaab', 'a?a?a?ab')",
        "gsub('hello world', 'o', '0')",
        "gsub('hello', '', '-')",
        "gsub('abc', '%w', '%0%0', 2)",
        "gsub('a b', '(%w) (%w)', '%2 %1')",
        "gsub('$name is $age', '%$(%w+)', {name = 'Ann', age = 5})",
        "gsub('abc', '%w', function(c) if c == 'b' then return 'X' end end)",
        "gsub('abc def', '^%w+', 'x')",
        "gsub('100%', '%%', ' percent')",
        "gsub('abc', 'b*', '.')",
        "gsub('x', 'x', '%2')",
        "gsub('x', '(', '')",
        "gsub('x', '%', '')",
        "match('x', '[a')",
        "gsub('x', 'x', true)",
        "gsub('x', 'x', '%a')",
        "match('x', '%1')",
        "match('x', '%f')",
        "match('a', 'a)')",
        "gmatch('one two', '%a+')()",
        "gmatch('k=v, x=y', '(%w+)=(%w+)')()",
        "gmatch('abc', '', 3)()",
    };
    const std::string say =
        "local function say(ok, ...) local all = {} "
        "for i, value in ipairs({...}) do all[i] = tostring(value) end "
        "return ok and table.concat(all, '|') or all[1]:gsub('^.-:%d+: ', ''):gsub(\"'%?'\", '') end\n";
    const std::unique_ptr<lua_State, decltype(&lua_close)> plain(luaL_newstate(), &lua_close);
    luaL_openlibs(plain.get());
    std::string script = say;
    for (size_t i = 0; i < std::size(cCalls); ++i)
        script += Format("function F{0}() return (say(pcall(function() return string.{1} end))) end\n", i, cCalls[i]);
    ASSERT_EQ(luaL_dostring(plain.get(), script.c_str()), LUA_OK) << lua_tostring(plain.get(), -1);
    ScriptStage stage(script);
    for (size_t i = 0; i < std::size(cCalls); ++i) {
        const std::string name = Format("F{0}", i);
        lua_getglobal(plain.get(), name.c_str());
        ASSERT_EQ(lua_pcall(plain.get(), 0, 1, 0), LUA_OK) << cCalls[i] << lua_tostring(plain.get(), -1);
        EXPECT_EQ(stage.Ask(name), lua_tostring(plain.get(), -1)) << cCalls[i];
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
