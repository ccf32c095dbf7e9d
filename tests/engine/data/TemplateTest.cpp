/*
 * Writes XML templates, instantiates them and compares the resulting trees, or collects the faults
 * that Template::Check finds in them. The components declared here offer a field of each kind that
 * a template can fill: numbers, enums, lists, records, references, assets, setters and event
 * handlers. Loading uses the same rules as checking, but throws on a fault where Check returns a
 * list. The last test runs the check over the program's real templates.
 */
#include "engine/core/Application.h"
#include "engine/core/Event.h"
#include "engine/core/Layers.h"
#include "engine/data/FormatError.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/math/Colour.h"
#include "engine/math/Curve.h"
#include "tests/engine/data/AssetsTest.h"

using namespace Engine;

namespace {

// A plain record, not a component: it appears in a template only as a <tabs> element inside a
// TestMenu.
struct TestTab {
    std::string title;
    Ref<SceneObject> page;
    ENGINE_DESCRIBE(TestTab, (), title, page)
};

// Open is described along with the fields, so that a template can name it as the handler of an
// onClick.
struct TestButton : Component {
    std::string text;
    Event<bool> onClick;
    bool isOpen = false;
    void Open() { isOpen = true; }
    ENGINE_DESCRIBE(TestButton, (Component), text, onClick, Open)
};

struct TestMenu : Component {
    enum class Side { Left, Right };
    BOOST_DESCRIBE_NESTED_ENUM(Side, Left, Right)

    float speed = 0;
    Side side = Side::Left;
    std::vector<Colour> colours;
    std::vector<TestTab> tabs;
    Curve ease;
    std::shared_ptr<Template> row;
    Ref<TestButton> start;
    std::vector<Ref<SceneObject>> pages;
    int width = 0;
    int clicks = 0;
    std::string atCreation;

    // The attribute width="4" ends up here, because the method is described and the field width is
    // not. Doubling the value shows that the setter ran: 4 becomes 8.
    void SetWidth(int value) { width = value * 2; }
    void OnClickStart() { ++clicks; }
    // Adds 10 for true and 100 for false, so the sum in clicks tells which value arrived.
    void OnToggle(bool isOn) { clicks += isOn ? 10 : 100; }
    // Takes a string where onClick gives a bool; it exists to be refused as a handler.
    void OnText(const std::string&) {}
    // Reads through start, so references must be filled and the other object's fields set before
    // OnCreate runs.
    void OnCreate() override { atCreation = start->text + std::to_string(start->object().isActive()); }

    ENGINE_DESCRIBE(TestMenu, (Component), speed, side, colours, tabs, ease, row, start, pages, SetWidth,
                    OnClickStart, OnToggle, OnText)
};

ENGINE_TYPE(TestButton, TestMenu)

class TemplateTest : public AssetsTest {
protected:
    // Hides the inherited Write and adds folder and ending, so that tests use the same short path
    // for writing and loading. It returns the path of the file, which Check takes and error
    // messages begin with.
    std::string Write(const std::string& path, const std::string& xml) {
        return AssetsTest::Write("templates/" + path + ".xml", xml);
    }
    static SceneObject& Make(const std::string& path) {
        return Resources::Load<Template>(path)->Instantiate();
    }

    // Gives the faults as one line each, "line: text", so that a test compares them all, in their
    // order, with a single string. Each call replaces the same template, "Faulty".
    std::string faultsOf(const std::string& xml) {
        std::string text;
        for (const auto& fault : Template::Check(Write("Faulty", xml)))
            text += std::to_string(fault.line) + ": " + fault.text + "\n";
        return text;
    }
};

}  // namespace

TEST_F(TemplateTest, MakesATreeWithItsFieldsSet) {
    Write("Rows/Row", R"(<Object><TestButton text="row"/></Object>)");
    Write("Menus/Main", R"(<?xml version="1.0" encoding="UTF-8"?>
<Object layer="Obstacle">
    <!-- The menu -->
    <TestMenu speed="0.5" side="Right" colours="#FFF, #1DF261" row="Rows/Row" width="4">
        <tabs title="Bike, new" page="first"/>
        <tabs title="Rider" page="second"/>
        <ease><keys value="1"/><keys time="2" value="5"/></ease>
    </TestMenu>
    <Object name="Start" id="start" position="1 2 0" active="false">
        <TestButton text="Kör!" onClick="OnClickStart"/>
    </Object>
    <Object id="pages" name="A"><Object id="first"/></Object>
    <Object id="pages" name="B"><TestButton id="second" enabled="false" onClick="OnToggle"/></Object>
</Object>)");

    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& root = Resources::Load<Template>("Menus/Main")->Instantiate(&parent);
    // The root has no name of its own and takes the last part of its path.
    EXPECT_EQ(root.name, "Main");
    EXPECT_EQ(root.parent(), &parent);
    EXPECT_EQ(root.children().size(), 3u);

    const TestMenu& menu = *root.Find<TestMenu>();
    // The "0" at the end is isActive of the Start object, which its template switches off.
    EXPECT_EQ(menu.atCreation, "Kör!0");
    EXPECT_EQ(menu.speed, 0.5f);
    EXPECT_EQ(menu.side, TestMenu::Side::Right);
    EXPECT_EQ(menu.colours, (std::vector{Colour::white, Colour::Parse("#1DF261", {})}));
    EXPECT_EQ(menu.width, 8);
    EXPECT_EQ(menu.row->Instantiate().Find<TestButton>()->text, "row");
    ASSERT_EQ(menu.pages.size(), 2u);
    // Two objects share the id "pages". That is allowed because pages is a list, which gets them
    // in the order of the template.
    EXPECT_EQ(menu.pages[1], root.FindChild("B"));
    ASSERT_EQ(menu.tabs.size(), 2u);
    // A comma separates values in an attribute such as colours, but stays part of the text in a
    // title.
    EXPECT_EQ(menu.tabs[0].title, "Bike, new");
    EXPECT_EQ(menu.tabs[0].page, menu.pages[0]->children()[0].get());
    // The id "second" stands on a TestButton, yet the Ref to a SceneObject gets the object that
    // holds it.
    EXPECT_EQ(menu.tabs[1].page, menu.pages[1]);
    // The first key has no time and lies at 0, so halfway between (0, 1) and (2, 5) the value is
    // 3.
    EXPECT_EQ(menu.ease.Evaluate(1), 3);

    const SceneObject& start = menu.start->object();
    EXPECT_FALSE(start.isActiveItself());
    // Start names no layer and gets the one of its root.
    EXPECT_EQ(start.layer, Layers::Obstacle);
    EXPECT_EQ(start.transform.localPosition(), Vector3(1, 2, 0));
    EXPECT_FALSE(menu.pages[1]->Find<TestButton>()->isEnabled());

    menu.start->onClick(true);
    menu.pages[1]->Find<TestButton>()->onClick(false);
    // 1 from OnClickStart, which ignores the bool, and 100 from OnToggle(false).
    EXPECT_EQ(menu.clicks, 101);
}

TEST_F(TemplateTest, BeginsObjectsWithOtherTemplates) {
    Write("Button", R"(<Object name="Button" scale="2 2 2">
    <TestButton text="?" onClick="Open"/>
    <Object name="Label"><TestButton text="label"/></Object>
</Object>)");
    // The first use of Button changes what it brings along, the second leaves it as it is. The
    // empty Object stands between them and must not disturb either.
    Write("Menu", R"(<Object>
    <TestMenu/>
    <Object/>
    <Object template="Button" id="start" name="Start">
        <TestButton text="Start"/>
        <Object name="Label"><TestButton text="Play"/></Object>
        <Object name="Icon"/>
    </Object>
    <Object template="Button" position="5 0 0"/>
</Object>)");

    const SceneObject& root = Make("Menu");
    const SceneObject& start = root.Find<TestMenu>()->start->object();
    EXPECT_EQ(start.name, "Start");
    EXPECT_EQ(start.transform.localScale().x, 2);
    // The TestButton of the template is changed, not joined by a second one.
    EXPECT_EQ(start.components().size(), 1u);
    // "Label" exists in the template and is reused by its name; "Icon" doesn't and is added.
    EXPECT_EQ(start.children().size(), 2u);
    EXPECT_EQ(start.FindChild("Label")->Find<TestButton>()->text, "Play");

    const SceneObject& other = *root.FindChild("Button");
    EXPECT_EQ(other.Find<TestButton>()->text, "?");
    other.Find<TestButton>()->onClick(true);
    // Open belongs to the button's own object, so a click on one copy must not open the other.
    EXPECT_TRUE(other.Find<TestButton>()->isOpen);
    EXPECT_FALSE(start.Find<TestButton>()->isOpen);
}

TEST_F(TemplateTest, FindsEverythingThatLeadsNowhere) {
    EXPECT_EQ(faultsOf(R"(<Object name="Menu" activ="true">
    <TestMenu sped="1" speed="fast" side="Up" row="Nowhere" start="begin"
              width="2" colours="#FFF, red">
        <tabs titel="Bike"/>
        <speed/>
    </TestMenu>
    <TestMeny/>
    <Object id="start" layer="Figur"><TestButton onClick="OnClikStart"/></Object>
    <Object id="stop"><TestButton onClick="OnText"/></Object>
    <TestButton id="start" onClick="OnToggle" enabled="maybe"/>
    <Object template="Nowhere"/>
    text
</Object>)"),
              R"(1: Object has no field "activ"
2: TestMenu has no field "sped"
2: "fast" is no value for TestMenu::speed
2: "Up" is no value for TestMenu::side
2: "Nowhere" is no value for TestMenu::row
2: nothing has the id "begin"
3: "#FFF, red" is no value for TestMenu::colours
4: TestTab has no field "titel"
5: TestMenu::speed holds no records
7: there is no component class "TestMeny"
8: "Figur" is no value for Object::layer
8: no component around it has a handler "OnClikStart"
9: the handler "OnText" takes other values than "onClick" gives
9: no component around it has a Ref "stop"
10: "maybe" is neither true nor false
10: "start" is there twice, but its Ref holds one
11: there is no template "Nowhere"
12: a text does not belong here
)");
    // XML that can't be parsed gives one fault, with the parser's own words.
    EXPECT_EQ(faultsOf("<Object>\n<Object>\n</Objekt>"), "3: Start-end tags mismatch\n");
    EXPECT_EQ(faultsOf("<TestMenu/>"), "1: a template begins with an Object\n");
    EXPECT_EQ(faultsOf(""), "1: No document element found\n");
    // The template uses itself. That has to end in a fault, as instantiating it would never end.
    EXPECT_EQ(faultsOf("<Object><Object template=\"Faulty\"/></Object>"),
              "1: the template \"Faulty\" has faults itself\n");
}

TEST_F(TemplateTest, RefusesToLoadWithFaults) {
    const std::string file = Write("Menu", "<Object>\n<TestMenu speeed='1'/></Object>");
    try {
        Resources::Load<Template>("Menu");
        FAIL();
    } catch (const FormatError& error) {
        EXPECT_EQ(error.what(), file + ":2: TestMenu has no field \"speeed\"");
    }
    // A missing template gives null; only one with faults throws.
    EXPECT_EQ(Resources::Load<Template>("Missing"), nullptr);
}

TEST_F(TemplateTest, ListsAFolder) {
    for (const char* path : {"Rows/B", "Rows/Inner/A", "Other"}) Write(path, "<Object/>");
    std::string names;
    for (const auto& asset : Resources::LoadAll<Template>("Rows")) names += asset->Instantiate().name;
    // Inner folders count too, while "Other" lies outside. Each root is named after its path,
    // which gives "B" and "A".
    EXPECT_EQ(names, "BA");
    EXPECT_TRUE(Resources::LoadAll<Template>("Nowhere").empty());
}

// The program's own templates: every element, field, id and handler leads somewhere.
TEST(Templates, AreFreeOfFaults) {
    Application application;
    const auto folder = application.options.assetsFolder / "templates";
    // The iterator below would throw if the folder weren't there.
    if (!std::filesystem::exists(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".xml")
            for (const auto& fault : Template::Check(entry.path()))
                ADD_FAILURE() << fault.file << ":" << fault.line << ": " << fault.text;
}
