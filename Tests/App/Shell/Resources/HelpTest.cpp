/*
 * Checks the help page against the numbers that lead into it. The page is read as plain text for
 * each test, and attribute values are cut out by searching for their beginnings. A topic is an
 * anchor named "topic" plus a number, so commands, tools and enum members are turned into such
 * names and counted. Multisets keep repeated anchors visible, which lets the tests ask for exactly
 * one.
 */
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/Resources/ResourceFixture.h"

namespace {

class ResourceHelp : public ResourceFixture {
protected:
    // What stands between each such beginning and the next quote.
    std::multiset<std::string> Values(const std::string& beginning) const
    {
        std::multiset<std::string> values;
        // The search goes on behind each beginning: for id=" the text id="topic5" yields topic5.
        // Without a closing quote the rest of the page would be taken.
        for (size_t at = 0; (at = page.find(beginning, at)) != std::string::npos;) {
            at += beginning.size();
            values.insert(page.substr(at, page.find('"', at) - at));
        }
        return values;
    }

    size_t TopicsFor(int number) const { return anchors.count("topic" + std::to_string(number)); }

    // Has to stay ahead of anchors: members are initialized in the order of declaration, and
    // Values reads this one.
    const std::string page =
        ReadBesideProgram(Text(kStringsFileNames, kFileNameHelpFolder) + '/' + Text(kStringsFileNames, kFileNameHelp));
    const std::multiset<std::string> anchors = Values("id=\"");
};

TEST_F(ResourceHelp, HasOneTopicForEveryNumberThatIsAskedFor)
{
    const std::set<int> unexplained = {
        kMenuResetVariants, kMenuExportPostScriptView, kMenuSpareViewA,  kMenuSpareViewB,  kMenuFirstLens,
        kMenuLastLens,      kMenuCustomLens,           kMenuHelpWebPage, kMenuHelpContents};
    for (const auto& [name, command] : MembersOf("MenuCommandId")) {
        if (command < kMenuTextSize && !unexplained.contains(command)) { // later ones borrow topics or have none
            EXPECT_EQ(TopicsFor(kCommandTopicBase + command), 1u) << name;
        }
    }
    for (int view = kMenuFirstStandardView; view <= kMenuLastStandardView; ++view)
        EXPECT_EQ(TopicsFor(kCommandTopicBase + view), 1u);
    for (const int layout : {kDataDocumentTools, kDataObjectTools})
        for (const int tool : ToolsOf(layout))
            EXPECT_EQ(TopicsFor(kToolTopicBase + tool), 1u) << tool;
    for (const auto& [name, topic] : MembersOf("HelpTopic"))
        EXPECT_EQ(TopicsFor(topic), 1u) << name;
}

TEST_F(ResourceHelp, EveryLinkLeadsSomewhere)
{
    std::multiset<std::string> links = Values("href=\"#");
    links.insert({"search", "help"}); // the Help menu's
    for (const std::string& link : links)
        EXPECT_EQ(anchors.count(link), 1u) << link;
    EXPECT_EQ(Text(kStringsAddresses, kAddressHelpPage), Text(kStringsFileNames, kFileNameHelp));
}

// Those whose heading has the word, or whose tag does, come first in a search.
TEST_F(ResourceHelp, LeadsFromWhatPeopleCallThingsToTheirTopics)
{
    const struct {
        const char* word;
        int topic;
    } cases[] = {{"eps", 10202},    {"eps", 10207},    {"svg", 10207},    {"thickness", 10412}, {"subtract", 10758},
                 {"resize", 10402}, {"layers", 10605}, {"repeat", 10400}, {"orbit", 10509},     {"photo", 10703}};
    for (const auto& [word, topic] : cases) {
        const size_t tag = page.find("<article id=\"topic" + std::to_string(topic));
        // Both searches start at the article's tag, so the word may stand in its attributes or
        // heading. A word or article that isn't found gives npos, which is less than nothing, and
        // the check fails.
        EXPECT_LT(page.find(word, tag), page.find("</h3>", tag)) << word;
    }
}

TEST_F(ResourceHelp, ItsPicturesLieBesideTheProgram)
{
    const std::string aboveHelp = "../";
    for (const std::string& picture : Values("src=\"")) {
        // The page lies one folder down, so dropping "../" turns its relative path into one beside
        // the program.
        EXPECT_TRUE(picture.starts_with(aboveHelp)) << picture;
        EXPECT_FALSE(ReadBesideProgram(picture.substr(aboveHelp.size())).empty()) << picture;
    }
}

} // namespace
