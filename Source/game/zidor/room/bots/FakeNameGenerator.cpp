#include "game/zidor/room/bots/FakeNameGenerator.h"

#include "runtime/numbers/Decimal.h"
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"

namespace Vintrel::Sim::ZidorSim::FakeNameGenerator {

using namespace Qz;
using Core::Math::FixedPointNumber;
using DeferredSim::IRandomNumberGenerator;

static constexpr std::string_view fakeNamePrefixes[] = {
    "Zidor",    "Drevask", "Big",           "Little", "Lil",    "Lucky",  "Shining", "Golden", "Silver",   "Bronze",
    "Copper",   "Diamond", "Red",           "Blue",   "Green",  "Yellow", "Orange",  "Pink",   "Ultra",    "Final",
    "Galactic", "Dino",    "UltraInstinct", "Random", "Cookie", "Dr",     "Flying",  "Mega",   "Handsome", "Star",
    "Tiger",    "Magic",   "Crystal",       "Sir",    "Funny",  "Fun",    "Pun",     "Toxic",  "Action",   "Angry",
    "Chibi",    "Salty",   "Pika",          "Pico",   "Queen",  "King",   "Robo",    "Holy",   "Candle",   "Mystery",
    "Absurd",   "Silly",   "Synth",         "Spooky", "Ghost",  "Zombie", "Brainy"};
static constexpr std::string_view fakeNameSuffixes[] = {
    "Starr",       "Bob",     "Mike",   "Karen",   "Scott", "Jack",  "Goose",  "Princess",  "Prince",  "Millionaire",
    "Billionaire", "zilla",   "Shaggy", "Monster", "Mom",   "Dad",   "Girl",   "Boy",       "Clown",   "Pepper",
    "Guy",         "Gal",     "Mango",  "Paprika", "Mood",  "Brain", "Hank",   "Mario",     "Klown",   "Buster",
    "Horse",       "Fox",     "Tiger",  "Salsa",   "Sloth", "Llama", "Alpaca", "Corgi",     "Volcano", "Pyramid",
    "Wave",        "Varmint", "Queen",  "King",    "Kitty", "tron",  "zoid",   "Guacamole", "Guac",    "Dingo"};
static constexpr std::string_view fakeNameWrapperFormats[] = {
    "oO.{0}.Oo", "~+_{0}_+~", "~{0}~", "xX_{0}_Xx", "Xx_{0}_xX", "{0}!", "-={0}=-", "{0}_XD", "{0}_xt"};

static bool RandomBool(IRandomNumberGenerator& random, double chance) {
    return random.GenerateCanonical() < FixedPointNumber(chance);
}

template<size_t N>
static std::string_view PickFrom(IRandomNumberGenerator& random, const std::string_view (&words)[N]) {
    return words[static_cast<size_t>(random.Range(0, static_cast<int32_t>(N) - 1))];
}

static std::string RandomlyChangeCase(IRandomNumberGenerator& random, std::string_view word) {
    if (RandomBool(random, 0.15)) return ToLower(word);
    if (RandomBool(random, 0.3)) return ToUpper(word);
    return std::string(word);
}

std::string Generate(IRandomNumberGenerator& random) {
    std::string name;
    const bool hasPrefix = RandomBool(random, 0.85);
    if (hasPrefix) name += RandomlyChangeCase(random, PickFrom(random, fakeNamePrefixes));
    name += RandomlyChangeCase(random, PickFrom(random, fakeNameSuffixes));
    if (!hasPrefix || RandomBool(random, 0.33)) name += std::to_string(random.Range(1, 99));
    if (RandomBool(random, 0.12)) name = Format(PickFrom(random, fakeNameWrapperFormats), name);
    return name;
}

} // namespace Vintrel::Sim::ZidorSim::FakeNameGenerator
