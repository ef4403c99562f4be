#include "core/config/QzConfig.h"
#include "Outcomes.h"

#include "Precompiled.h"

#include <filesystem>
#include <fstream>

#include <unistd.h>

namespace Qz::Core::Config {
namespace {

// Replaces characters, so that tests can write JSON with ' instead of ".
std::string Swap(std::string text, char from, char to) {
    std::ranges::replace(text, from, to);
    return text;
}

std::string Load(const char* text, ConfigOptions options = {}) {
    return Swap(QzConfig::CreateFromJson(Swap(text, '\'', '"'), &options)->ToJson(false), '"', '\'');
}

TEST(QzConfig, ResolvesReferencesToValuesAndOptions) {
    for (auto [text, expected] : {
             std::pair{"{'a':'$(s.b)','s':{'b':[1,2.0]}}", "{'a':[1,2.0],'s':{'b':[1,2.0]}}"},
             {"{'a':'x$(n)y','n':5}", "{'a':'x5y','n':5}"},
             {"{'a':'$(b)$(c)-$(none)','b':true,'c':0.5}", "{'a':'True0.5-$(none)','b':true,'c':0.5}"},
             {"{'s':{'a':'$(s.b)!','b':'$(s.c)?','c':'end'}}", "{'s':{'a':'end?!','b':'end?','c':'end'}}"},
             {"{'a':'$(m.x)','m':'$(n)','b':'$(m.x)','n':{'x':1}}", "{'a':'$(m.x)','m':{'x':1},'b':1,'n':{'x':1}}"},
             {"{'a':['$(b)',['$(b)'],{'c':'$(b)'}],'b':1}", "{'a':[1,[1],{'c':1}],'b':1}"},
             {"{'a':'$(who) $($(who)) $()','b':null}", "{'a':'Ann $(Ann) $()','b':null}"},
         })
        EXPECT_EQ(Load(text, {{"who", "Ann"}}), expected);
    EXPECT_EQ(FailureOf([] { Load("{'a':'x$(m)y','m':{}}"); }), "unable to convert type object to text");
    EXPECT_EQ(FailureOf([] { Load("{'m':{'a':'x$(m)y'}}"); }), "unable to convert type object to text");
}

TEST(QzConfig, LeavesCyclicReferencesUnresolved) {
    for (auto [text, expected] : {
             std::pair{"{'a':'$(b)','b':'$(a)'}", "{'a':'$(a)','b':'$(a)'}"},
             {"{'m':{'x':'$(m)'}}", "{'m':{'x':'$(m)'}}"},
             {"{'a':'$(m.x)','m':{'x':'$(m)'}}", "{'a':'$(m)','m':{'x':'$(m)'}}"},
             {"{'a':{'p':'$(b)'},'b':{'q':'$(a)'}}", "{'a':{'p':{'q':'$(a)'}},'b':{'q':'$(a)'}}"},
             {"{'l':['$(l)',{'x':'$(l)'}]}", "{'l':['$(l)',{'x':'$(l)'}]}"},
         })
        EXPECT_EQ(Load(text), expected);
}

TEST(QzConfig, ChoosesBranchesByItsOptions) {
    struct Case {
        const char* text;
        const char* env; // null if not set
        const char* expected;
    };
    constexpr const char* cMode = "{'mode':{'__env__':{'dev':1,'default':2}}}";
    constexpr const char* cBare = "{'mode':{'__env__':{'dev':1}}}";
    constexpr const char* cSection =
        "{'a':{'n':0,'__env__':{'dev':{'n':1,'in':{'__env__':{'dev':'x'}}},'default':{'m':2}}}}";
    for (const Case& sample :
         {Case{cMode, "dev", "{'mode':1}"}, Case{cMode, nullptr, "{'mode':2}"}, Case{cMode, "prod", "{'mode':2}"},
          Case{cBare, "dev", "{'mode':1}"}, Case{cBare, "prod", "{'mode':null}"},
          Case{cSection, "dev", "{'a':{'n':1,'in':'x'}}"}, Case{cSection, nullptr, "{'a':{'n':0,'m':2}}"},
          Case{"{'__env__':{'dev':3},'a':[{'__env__':{'dev':1}}]}", "dev", "{'a':[{'__env__':{'dev':1}}]}"},
          Case{"{'a':{'__env__':{'dev':{'__env__':{'dev':7}}}},'__':1}", "dev", "{'a':7,'__':1}"},
          Case{"{'a':{'__env__':{'dev':{'x':1},'__merge__':{'y':2}}}}", "dev", "{'a':{'x':1,'y':2}}"}})
        EXPECT_EQ(Load(sample.text, sample.env ? ConfigOptions{{"env", sample.env}} : ConfigOptions()),
                  sample.expected);
    EXPECT_EQ(QzConfig::CreateFromJson("{\"a\":{\"__env__\":{\"default\":1}}}")->ToJson(false),
              "{\"a\":{\"__env__\":{\"default\":1}}}");
}

TEST(QzConfig, ReadsSectionsAndNamesTheKeyThatFailed) {
    Ref<QzConfig> config =
        QzConfig::CreateFromJson("// settings\n{\"a.b\":{\"n\":1},\"list\":[{\"x\":1},2],\"mixed\":[1,2.0]}");
    config->SetPath("/nowhere/app");
    EXPECT_EQ(config->GetValueAsBuildConfig("a.b")->GetValue<int>("n"), 1);
    EXPECT_EQ(config->GetValueAsBuildConfig("a.b")->Path(), "/nowhere/app");
    EXPECT_TRUE(config->GetValueAsBuildConfig("none")->IsEmpty());
    EXPECT_EQ(config->GetValueAsBuildConfig("none")->Path(), "/nowhere/app");
    EXPECT_EQ(config->GetValueAsBuildConfigDictionary("a")->At("b")->GetValue<int>("n"), 1);
    auto sections = config->GetValueAsBuildConfigList("list");
    ASSERT_EQ(sections->size(), 2u);
    EXPECT_EQ((*sections)[0]->GetValue<int>("x"), 1);
    EXPECT_TRUE((*sections)[1]->IsEmpty());
    EXPECT_FALSE(config->GetValueAsBuildConfigArray("a"));
    try {
        config->GetValueAsList<int64_t>("mixed");
        FAIL();
    } catch (const Exception& failure) {
        EXPECT_EQ(failure.Message(), "Failed to get value for mixed");
        EXPECT_THROW(std::rethrow_exception(failure.Cause()), InvalidCastException);
    }
}

TEST(QzConfig, CopiesAndSectionsAreIndependent) {
    Ref<QzConfig> config = QzConfig::CreateFromJsonRaw("{\"a\":{\"b\":1}}");
    Ref<QzConfig> copy = config->Clone();
    config->IsModified = false;
    copy->SetValue("a.b", 2);
    config->GetValueAsBuildConfig("a")->RemoveValue("b");
    EXPECT_EQ(config->ToString(), "{\"a\":{\"b\":1}}");
    EXPECT_FALSE(config->IsModified);
    config->Merge(copy);
    EXPECT_EQ(config->GetValue<int>("a.b"), 2);
    EXPECT_TRUE(config->IsModified);
    for (const char* broken : {"{\"a\":", "[1]", ""}) {
        config->LoadFromJsonRaw(broken);
        EXPECT_TRUE(config->IsEmpty());
    }
}

class QzConfigFiles : public testing::Test {
protected:
    QzConfigFiles() : _folder(std::filesystem::temp_directory_path() / ("config" + std::to_string(getpid()))) {}
    ~QzConfigFiles() override { std::filesystem::remove_all(_folder); }

    void Write(const std::string& name, const std::string& text) {
        std::filesystem::path path = _folder / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << Swap(text, '\'', '"');
    }
    std::string Path(const std::string& name) { return _folder / name; }
    std::string Load(const std::string& name, ConfigOptions options = {}) {
        return Swap(QzConfig::CreateFromFile(Path(name), &options)->ToJson(false), '"', '\'');
    }

private:
    std::filesystem::path _folder;
};

TEST_F(QzConfigFiles, CombinesParentsBranchesAndReferencesInOneDocument) {
    Write("shared/base.json", R"({
        'tags': ['p', 'q'],
        'title': 'Bingo',
        'speed': {'__platform__': {'ios': 1, 'default': 2}},
        'retries': {'__platform__': {'ios': 3, 'default': 4}},
        'net': {'timeout': 30, '__platform__': {'ios': {'timeout': 60}}}
    })");
    Write("shared/live.qzconfig", R"({
        '__parent__': '$(LocalConfigRoot)/base',
        'tags': ['$(inherited)', 'r'],
        'speed': 10
    })");
    Write("servers.json", R"({'hosts': {'main': '$(region).example.com', 'port': 443}, 'name': '$(ConfigName)'})");
    Write("app.qzconfig", "\xEF\xBB\xBF"
                          R"({
        // The game itself.
        '__parent__': 'shared/live',
        'tags': ['x', '$(inherited)', 'y'],
        'title': '$(inherited) $(region)',
        'more': ['$(inherited)', 'z'],
        'note': '$(inherited), extra',
        'server': {
            'url': 'https://$(server.name):$(server.port)/',
            'name': 'live-$(region)',
            'host': '@{servers:hosts.main}',
            'port': '$(server.defaults.port)',
            'defaults': {'port': 8080, 'alive': true}
        },
        'other': {'__extern__': {'path': 'servers', 'key': 'hosts', 'options': {'region': 'us'}}},
        'copies': ['@{servers:name}', '@{nowhere:x}'],
        'defaults': '$(server.defaults)'
    })");
    ConfigOptions options{{"region", "eu"}, {"platform", "ios"}};
    Ref<QzConfig> config = QzConfig::CreateFromFile(Path("app"), &options);
    EXPECT_EQ(config->Path(), Path("app.qzconfig"));
    EXPECT_EQ(options["ConfigName"], "app");
    EXPECT_EQ(options["ConfigRoot"] + "/app.qzconfig", config->Path());
    EXPECT_EQ(JsonValue::Parse(config->ToJson(true)), JsonValue::Parse(R"({
        "tags": ["x", "p", "q", "r", "y"],
        "title": "Bingo eu",
        "speed": 10,
        "retries": 3,
        "net": {"timeout": 60},
        "more": ["z"],
        "note": "extra",
        "server": {
            "url": "https://live-eu:8080/",
            "name": "live-eu",
            "host": "eu.example.com",
            "port": 8080,
            "defaults": {"port": 8080, "alive": true}
        },
        "other": {"main": "us.example.com", "port": 443},
        "copies": ["servers", null],
        "defaults": {"port": 8080, "alive": true}
    })"));
}

TEST_F(QzConfigFiles, StopsAtCyclesBetweenDocuments) {
    Write("a.json", "{'__parent__':'./b','v':'a','from':'a'}");
    Write("b.json", "{'__parent__':'./sub/../a.json','v':'b','own':1}");
    EXPECT_EQ(Load("a"), "{'v':'a','own':1,'from':'a'}");

    Write("c.json", "{'x':'@{d:y}','n':1}");
    Write("d.json", "{'y':'@{c:x}','z':'@{c}'}");
    EXPECT_EQ(Load("c"), "{'x':'@{c:x}','n':1}");

    Write("e.json",
          "{'__extra__':{'default':{'inner':{'__extern__':{'path':'e','options':{'extra':'no'}}}},'no':{}},'n':1}");
    EXPECT_EQ(Load("e"), "{'n':1,'inner':{'n':1}}");

    Write("f.json", "{'x':{'__extern__':{'path':'f','options':{'n':'$(n)1'}}}}");
    EXPECT_THROW(Load("f", {{"n", ""}}), InvalidOperationException);
}

TEST_F(QzConfigFiles, FindsDocumentsAndPaths) {
    Write("one.json", "{'n':1}");
    Write("one.qzconfig", "{'n':2,'up':'../other/./x','back':'a\\\\b','root':'/r/s','none':''}");
    EXPECT_EQ(Load("one.json"), "{'n':1}");
    Ref<QzConfig> config = QzConfig::CreateFromFileRaw(Path("one"), false);
    EXPECT_EQ(config->GetValue<int>("n"), 2);
    EXPECT_EQ(config->GetPath("up"), std::filesystem::path(Path("../other/x")).lexically_normal());
    EXPECT_EQ(config->GetPath("back"), Path("a/b"));
    EXPECT_EQ(config->GetPath("root"), "/r/s");
    EXPECT_EQ(config->GetPath("none") + config->GetPath("absent"), "");
    EXPECT_EQ(Load("missing"), "{}");
}

TEST_F(QzConfigFiles, DebugModePrintsTheLoadedDocument) {
    Write("one.json", "{'n':1}");
    QzConfig::Debug = true;
    testing::internal::CaptureStdout();
    QzConfig::CreateFromFileRaw(Path("one"), true);
    std::string shown = testing::internal::GetCapturedStdout();
    QzConfig::Debug = false;
    std::string major(80, '='), minor(80, '-');
    EXPECT_EQ(shown, major + "\nMerging config at " + Path("one.json") + "\n" + major + "\n{\n  \"n\": 1\n}\n\n" +
                         minor + "\nResult\n" + minor + "\n{\n  \"n\": 1\n}\n\n");
}

} // namespace
} // namespace Qz::Core::Config
