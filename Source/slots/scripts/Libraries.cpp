#include "slots/scripts/Libraries.h"

#include "slots/scripts/Exchange.h"
#include "slots/scripts/Patterns.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

// Scripts have no functions that access files or native code. Functions that catch errors are wrapped, so that a script
// can't catch the error that ends it. Functions that may take long are wrapped or replaced, so that their work is
// counted.
static constexpr const char* cPrelude = R"lua(
local count, parse, serialize, find, match, gmatch, gsub = ...

local function checkAndReturn(...)
  count()
  return ...
end
local function countError(isFine, ...)
  if not isFine then count(200) end -- raising and catching an error takes as long as 200 instructions
  return checkAndReturn(isFine, ...)
end
-- Wraps a function that catches errors. `count` is called outside of it, so that the script can't catch its errors.
local function wrapCatching(original)
  return function(...)
    count()
    return countError(original(...))
  end
end

local function copy(from)
  local to = {}
  for name, value in pairs(from) do to[name] = value end
  return to
end

-- Copies a library whose functions may take long. Each call first checks whether the script must end.
local function copyWithChecks(library)
  local all = copy(library)
  for name, original in pairs(library) do
    if type(original) == "function" then
      all[name] = function(...)
        count()
        return original(...)
      end
    end
  end
  return all
end

local text = copyWithChecks(string)
text.dump = nil
text.find, text.match, text.gmatch, text.gsub = find, match, gmatch, gsub
text.rep = function(part, times, separator)
  if times > 1e8 then error("the text would be too long", 2) end
  if part == "" and (separator or "") == "" then return "" end
  count(times // 20)
  return string.rep(part, times, separator)
end
-- Formats such as "%d" leave out fractions. Lua's own function would raise an error.
text.format = function(form, ...)
  local values, at = table.pack(...), 0
  for kind in string.gmatch(form, "%%[-+ #0-9.]*(.)") do
    if kind ~= "%" then at = at + 1 end
    local value = values[at]
    if string.find("cdixXo", kind, 1, true) and math.type(value) == "float" then
      values[at] = value < 0 and math.ceil(value) or math.floor(value)
    end
  end
  count(#form)
  return string.format(form, table.unpack(values, 1, values.n))
end
getmetatable("").__index = text
getmetatable("").__metatable = false

-- Functions that go through a whole table are written in Lua, and not in C, so that each element counts as work.
local function move(from, first, last, to, into)
  into = into or from
  if to > last or to <= first or into ~= from then
    for i = 0, last - first do into[to + i] = from[first + i] end
  else
    for i = last - first, 0, -1 do into[to + i] = from[first + i] end
  end
  return into
end
local function plain(list, first, last)
  first, last = first or 1, last or #list
  return move(list, first, last, 1, {}), last - first + 1
end

local lists = {pack = table.pack, move = move}
lists.insert = function(list, ...)
  if select("#", ...) ~= 2 then return table.insert(list, ...) end
  local place, value = ...
  local last = #list
  if place < 1 or place > last + 1 then error("bad argument #2 to 'insert' (position out of bounds)", 2) end
  move(list, place, last, place + 1)
  list[place] = value
end
lists.remove = function(list, place)
  if not place then return table.remove(list) end
  local last = #list
  if place < 1 or place >= last then return table.remove(list, place) end
  local removed = list[place]
  move(list, place + 1, last, place)
  list[last] = nil
  return removed
end
lists.sort = function(list, isBefore)
  table.sort(list, isBefore or function(a, b) return a < b end)
end
lists.concat = function(list, separator, first, last)
  local parts, count = plain(list, first, last)
  return table.concat(parts, separator, 1, count)
end
lists.unpack = function(list, first, last)
  local parts, count = plain(list, first, last)
  return table.unpack(parts, 1, count)
end

local function word(value) return value & 0xffffffff end
local function folded(start, step)
  return function(...)
    local result = start
    for _, value in ipairs {...} do result = step(result, value) end
    return word(result)
  end
end
local function shifted(value, by) return by >= 0 and word(value << by) or word(value) >> -by end
local function rotated(value, by)
  by = by % 32
  return word(word(value) << by | word(value) >> (32 - by))
end
local bits = {
  band = folded(0xffffffff, function(a, b) return a & b end),
  bor = folded(0, function(a, b) return a | b end),
  bxor = folded(0, function(a, b) return a ~ b end),
  bnot = function(value) return word(~value) end,
  lshift = shifted,
  rshift = function(value, by) return shifted(value, -by) end,
  arshift = function(value, by)
    value = word(value)
    if value < 0x80000000 or by < 0 then return shifted(value, -by) end
    return word(~shifted(~value, -by))
  end,
  lrotate = rotated,
  rrotate = function(value, by) return rotated(value, -by) end,
}
bits.btest = function(...) return bits.band(...) ~= 0 end

local routines = copy(coroutine)
routines.resume = wrapCatching(coroutine.resume)
routines.close = wrapCatching(coroutine.close)
routines.wrap = function(body)
  local original = coroutine.wrap(body)
  return function(...) return checkAndReturn(original(...)) end
end

local libraries = {
  string = text, table = lists, math = math, utf8 = copyWithChecks(utf8), coroutine = routines, bit32 = bits,
  os = {time = os.time, date = os.date, clock = os.clock, difftime = os.difftime},
  json = {parse = parse, serialize = serialize},
}
local basics = {
  pcall = wrapCatching(pcall), xpcall = wrapCatching(xpcall),
  collectgarbage = function(what) -- never collects: a script could spend all of its time on it
    return what == "count" and collectgarbage("count") or 0
  end,
  setmetatable = function(value, meta)
    if meta and rawget(meta, "__gc") ~= nil then error("tables can't have finalizers", 2) end
    return setmetatable(value, meta)
  end,
}
for _, name in ipairs {"assert", "error", "getmetatable", "ipairs", "next", "pairs", "rawequal", "rawget", "rawlen",
                       "rawset", "select", "tonumber", "tostring", "type", "_VERSION"} do
  basics[name] = _G[name]
end

local load = load
return function()
  local globals = copy(basics)
  for name, library in pairs(libraries) do globals[name] = copy(library) end
  globals._G = globals
  globals.load = function(chunk, name, _, scope)
    if type(chunk) == "string" and #chunk > 1e6 then error("the chunk is too long", 2) end
    count(type(chunk) == "string" and 3 * #chunk or 0)
    return load(chunk, name, "t", scope or globals)
  end
  return globals
end
)lua";

static const char cMakeGlobals = 0; // its address is the registry key of the function that creates globals

void OpenLibraries(lua_State* lua, int (*count)(lua_State*)) {
    for (const auto& [name, open] : std::initializer_list<luaL_Reg>{{LUA_GNAME, luaopen_base},
                                                                    {LUA_COLIBNAME, luaopen_coroutine},
                                                                    {LUA_MATHLIBNAME, luaopen_math},
                                                                    {LUA_OSLIBNAME, luaopen_os},
                                                                    {LUA_STRLIBNAME, luaopen_string},
                                                                    {LUA_TABLIBNAME, luaopen_table},
                                                                    {LUA_UTF8LIBNAME, luaopen_utf8}}) {
        luaL_requiref(lua, name, open, 1);
        lua_pop(lua, 1);
    }
    const int status = luaL_loadstring(lua, cPrelude);
    for (const lua_CFunction given :
         {count, &ParseJson, &SerializeJson, &FindPattern, &MatchPattern, &IteratePattern, &ReplacePattern})
        lua_pushcfunction(lua, given);
    if (status != LUA_OK || lua_pcall(lua, 7, 1, 0) != LUA_OK)
        throw InvalidOperationException(std::string("The libraries of scripts: ") + lua_tostring(lua, -1));
    lua_rawsetp(lua, LUA_REGISTRYINDEX, &cMakeGlobals);
}

void PushGlobals(lua_State* lua) {
    lua_rawgetp(lua, LUA_REGISTRYINDEX, &cMakeGlobals);
    lua_call(lua, 0, 1);
}

} // namespace ZodaDerira2
