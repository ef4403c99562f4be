#include "engine/device/Files.h"
#include "engine/testing/Stage.h"
#include "engine/ui/Label.h"

#include <cmath>
#include <map>

using namespace Qz;
using namespace Qz::Engine;

namespace {

// Returns all spans, each preceded by its style, such as "|won |[color b]500".
std::string SpansOf(std::string_view text) {
    const RichText rich = RichText::Parse(text);
    std::string all;
    for (const TextSpan& span : rich.spans) {
        std::string marks;
        if (span.color) marks += " color";
        if (span.isBold) marks += " b";
        if (span.isItalic) marks += " i";
        if (span.isUnderlined) marks += " u";
        if (span.staysTogether) marks += " nobr";
        if (span.relativeSize != 1) marks += " " + std::to_string(std::lround(span.relativeSize * 100)) + "%";
        if (span.fixedSize > 0) marks += " " + std::to_string(std::lround(span.fixedSize));
        if (span.link >= 0) marks += " link " + rich.links[span.link];
        if (!span.sprite.empty()) marks += " sprite " + span.sprite;
        all += "|" + (marks.empty() ? "" : "[" + marks.substr(1) + "]") + span.text;
    }
    return all;
}

Font& TheFont() {
    static const Ref<Font> font = Stage().Files.GetFont("");
    return *font;
}

} // namespace

TEST(RichTexts, AreParsedIntoSpans) {
    const std::pair<const char*, const char*> cases[] = {
        {"plain", "|plain"},
        {"won <color=#ffd34d><b>500</b></color> <sprite=chips>", "|won |[color b]500| |[sprite chips]"},
        {"<color=cyan>a<color=#ff0000>b</color>c</color>d", "|[color]a|[color]b|[color]c|d"},
        {"<b>a<i>b</b>c</i>", "|[b]a|[b i]b|[i]c"},
        {"a<br>b<size=50%>c<size=20>d", "|a|\n|b|[50%]c|[50% 20]d"},
        {"<link=\"help me\"><u>Why?</u></link><nobr>a b</nobr>", "|[u link help me]Why?|[nobr]a b"},
        {"1 < 2 > 0 <unknown> </b> <color=#12>", "|1 <| 2 > 0 <|unknown> <|/b> <|color=#12>"},
        {"open <", "|open <"},
        {"", "|"},
    };
    for (const auto& [text, spans] : cases) EXPECT_EQ(SpansOf(text), spans);
    const RichText greeting = RichText::Parse("<b>" + RichText::Escape("</b><size=900>Ann") + "</b>");
    EXPECT_TRUE(greeting.spans.back().isBold && greeting.spans.back().fixedSize == 0);
    EXPECT_EQ(TheFont().Shape(RichText::Escape("<3")).width, TheFont().Shape("<3").width);
    EXPECT_EQ(RichText::Escape("Ann\n\n"), "Ann  ");
}

TEST(Fonts, FallBackToTheDevicesFonts) {
    Font font({InProject("Data/fonts/Lato-Black.ttf")});
    const ShapedText text = font.Shape("a☂b"); // Lato has no umbrella, but one of Debian's fonts does
    ASSERT_EQ(text.glyphs.size(), 3u);
    EXPECT_EQ(text.glyphs[0].key.owner, text.glyphs[2].key.owner);
    EXPECT_NE(text.glyphs[0].key.owner, text.glyphs[1].key.owner);
    const ShapedText word = TheFont().Shape("аԥсуа"); // the first font lacks the second letter
    for (const Glyph& glyph : word.glyphs) EXPECT_EQ(glyph.key.owner, word.glyphs[1].key.owner);
    // The zero-width joiner selects the form that connects to the next letter.
    EXPECT_NE(TheFont().Shape("ه\u200d", true).width, TheFont().Shape("ه", true).width);
}

TEST(Fonts, DrawEmojisInTheirColours) { // from the package fonts-noto-color-emoji
    const ShapedText text = TheFont().Shape("❤️☝🏽👨‍👩‍👧☕");
    ASSERT_EQ(text.glyphs.size(), 4u) << "a skin tone or a family needs a single picture";
    for (const Glyph& glyph : text.glyphs) EXPECT_TRUE(glyph.isPicture);
    EXPECT_FALSE(TheFont().Shape("♥").glyphs[0].isPicture) << "a heart in the colour of the text";
    Atlas atlas;
    TheFont().PlaceOn(atlas, text.glyphs[0]);
    const Bitmap heart = atlas.TakeUploads()[0].bitmap;
    const uint32_t middle = heart.At(heart.width / 2, heart.height / 2);
    EXPECT_GT(middle & 255, 2 * (middle >> 16 & 255)) << "the heart must be red, not blue";
    for (const char* words :
         {"Deutschland🇩🇪🇩🇪🇩🇪",
          "England🏴󠁧󠁢󠁥󠁮󠁧󠁿🏴󠁧󠁢󠁥󠁮󠁧󠁿🏴󠁧󠁢󠁥󠁮󠁧󠁿"}) {
        TextLayout layout(TheFont(), RichText::Parse(words));
        layout.Arrange({.width = 1});
        EXPECT_EQ(layout.LineCount(), 4) << "lines break between flags, never inside: " << words;
    }
}

TEST(Fonts, KeepAccentsNearTheirLetter) {
    Font font({InProject("Data/fonts/DejaVuSans-Bold.ttf")});
    std::string letter = "a";
    for (int32_t accents = 0; accents < 100; ++accents) letter += "\u0301";
    const ShapedText text = font.Shape(letter);
    ASSERT_GT(text.glyphs.size(), 90u);
    EXPECT_LT(text.glyphs.back().area.min.y, 3);
}

TEST(TextLayouts, BreakLinesWhereTheScriptAllowsIt) {
    const struct {
        const char* text;
        float width;
        int32_t lines;
    } cases[] = {{"one two", 1e9f, 1},       {"one two", 4 * 32, 1},
                 {"one two", 3 * 32, 2},     {"onetwothree", 32, 1},
                 {"one\n\ntwo", 1e9f, 3},    {"<nobr>one two</nobr>", 3 * 32, 1},
                 {"one<b>two</b>", 64, 1},   {"one <sprite=a><sprite=b>", 64, 2},
                 {" onetwothree", 32, 1},    {"Haha :) :) :) :) :) :)", 1, 7},
                 {"宾果游戏。", 1, 4},       {"ฉันรักเกม", 1, 3},
                 {"か\u3099き\u3099", 1, 2}, {"Hurraaaaaaaaaaaaaaaaaay!", 1, 3}, // 16 letters, then 4 on each line
                 {"وَالْمُسْتَقْبَلِيَّة", 1, 1}};                                         // 11 letters with vowel marks
    for (const auto& [text, width, lines] : cases) {
        TextLayout layout(TheFont(), RichText::Parse(text));
        layout.Arrange({.width = width});
        EXPECT_EQ(layout.LineCount(), lines) << text;
    }
}

TEST(TextLayouts, BalanceTheLinesOfCentredText) {
    for (const char* text :
         {"Draw powerups for your next <b>round</b>!", "宾果游戏宾果游戏宾果游戏宾果", "One\n\nTwo words"}) {
        TextLayout layout(TheFont(), RichText::Parse(text));
        layout.Arrange({});
        const float width = 0.9f * layout.Size().x;
        layout.Arrange({.width = width});
        const int32_t lines = layout.LineCount();
        layout.Arrange({.width = width, .align = 0.5f});
        EXPECT_EQ(layout.LineCount(), lines) << text;
        EXPECT_LT(layout.Size().x, 0.7f * width) << text;
    }
}

TEST(TextLayouts, BreakWordsOnlyIfTheyDontFit) {
    const float word = TheFont().Shape("Überraschungsboxen").width * 32;
    for (const float align : {0.0f, 0.5f}) {
        TextLayout layout(TheFont(), RichText::Parse("in Überraschungsboxen und Aufgaben"));
        layout.Arrange({.width = 1.1f * word, .align = align});
        EXPECT_EQ(layout.LineCount(), 3);
        EXPECT_GT(layout.Size().x, 0.99f * word);
    }
}

TEST(TextLayouts, PlaceWordsInReadingDirection) {
    const struct {
        const char* text;
        std::vector<int32_t> spans; // the indexes of the spans, from left to right
    } cases[] = {{"one <b>two</b> <i>3</i>", {0, 1, 3}},
                 {"שלום <b>לכולם</b> <i>היום</i>", {3, 1, 0}},
                 {"Hi <b>שלום</b> <i>3</i> <u>כולם</u> you", {0, 5, 3, 1, 6}},
                 {"שלום<b>5</b>", {1, 0}},
                 {"נפגש <b>ב</b> <i>20:30</i> <u>!</u>", {5, 3, 1, 0}},
                 {"Hi <b>שלום</b> <i>לכולם</i> <u>3</u>", {0, 5, 3, 1}},
                 {"Hi <b>דנה</b><i>, are</i> you in?", {0, 1, 2, 3}},
                 {"Ann\u202E <b>won</b> <i>500</i>", {0, 1, 3}}, // a name can't reverse the text after it
                 {"היי <b>Ann</b> <i>B.</i> <u>מה</u> שלומך", {6, 5, 3, 1, 3, 0}}};
    for (const auto& [text, spans] : cases) {
        TextLayout layout(TheFont(), RichText::Parse(text));
        layout.Arrange({});
        std::map<float, int32_t> words; // the span of each letter, by its left edge
        for (const TextLayout::Mark& mark : layout.Marks())
            if (mark.kind == TextLayout::Mark::Letter) words.emplace(mark.area.min.x, mark.span);
        std::vector<int32_t> seen;
        for (const auto& [x, span] : words)
            if (seen.empty() || seen.back() != span) seen.push_back(span);
        EXPECT_EQ(seen, spans) << text;
    }
}

TEST(TextLayouts, ShrinkUntilTheyFit) {
    TextLayout layout(TheFont(), RichText::Parse("Some words <size=40>that need</size> more room"));
    for (const bool wraps : {false, true}) {
        layout.Fit({.size = 40}, 5, {200, 60}, wraps);
        EXPECT_LE(layout.Size().x, 200.1f);
        EXPECT_LE(layout.Size().y, 60.1f);
        EXPECT_GT(std::max(layout.Size().x / 200, layout.Size().y / 60), 0.8f);
        EXPECT_EQ(layout.LineCount() > 1, wraps);
    }
}

TEST(Labels, FindTheLinkAtAPoint) {
    Stage stage;
    const Ref<SceneObject> canvas = New<SceneObject>(), object = New<SceneObject>();
    canvas->Add(New<Canvas>());
    canvas->SetParent(&stage.Game.Root());
    const Ref<Label> label = New<Label>();
    label->_text = "none <link=a>left</link> <link=b>right</link>";
    object->Place.size = {400, 100};
    object->Add(label);
    object->SetParent(canvas.Get());
    stage.Frame();
    const float width = label->Layout().Size().x / 2;
    const auto at = [&](float x, float y) {
        const std::string* link = label->LinkAt({360 + x, 640 + y});
        return link ? *link : "";
    };
    EXPECT_EQ(at(width - 5, 0), "b");
    EXPECT_EQ(at(0, 0), "a");
    EXPECT_EQ(at(5 - width, 0), "");
    EXPECT_EQ(at(width - 5, 40), "");
    label->_isPlain = true; // for untrusted text: links are ignored
    EXPECT_EQ(at(0, 0), "");
}

TEST(Labels, CutPlainTextsThatDontFit) {
    Stage stage;
    const Ref<SceneObject> canvas = New<SceneObject>(), object = New<SceneObject>();
    canvas->Add(New<Canvas>());
    canvas->SetParent(&stage.Game.Root());
    const Ref<Label> label = New<Label>();
    label->_isPlain = true;
    label->_leastSize = 20;
    object->Place.size = {400, 60};
    object->Add(label);
    object->SetParent(canvas.Get());
    stage.Frame();
    const auto countLetters = [&](const std::string& text) {
        label->_text = text;
        return label->Layout().Marks().size();
    };
    EXPECT_EQ(countLetters(std::string(30, 'W')), 30u); // text is only cut beyond twice the label's width
    EXPECT_LT(countLetters(std::string(1000, 'W')), 25u);
    EXPECT_EQ(countLetters("W\nW"), 2u);
    EXPECT_EQ(label->Layout().LineCount(), 1);
    label->_wraps = true;
    EXPECT_EQ(label->Layout().LineCount(), 2);
    EXPECT_EQ(countLetters("W\nW\nW\nW\nW\nW"), 2u);
}
