/*
 * Compiles small resource scripts and checks the resulting bytes or the error message. Each test
 * writes its script and any includes into a temporary folder, and the compiled output is read into
 * a resource table, where entries are looked up by type and name. Menus, accelerators and dialogs
 * are then walked field by field with a RecordReader, which must end exactly at the end of the
 * record.
 */
#include "Resources/Compiler/ResourceCompiler.h"
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Platform/Screen/Keys.h"
#include "Platform/User/Dialogs/Dialogs.h"
#include "Platform/User/Menus/Menus.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>

// The smallest PNG there is: one grey pixel.
constexpr std::string_view kPng("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\1\0\0\0\1\x08\0\0\0\0\x3A\x7E\x9B\x55"
                                "\0\0\0\nIDAT\x78\x9C\x63\x60\0\0\0\2\0\1\x48\xAF\xA4\x71\0\0\0\0IEND\xAE\x42\x60\x82",
                                67);

// Holds the folder with the files that scripts refer to, and the table that receives what they
// compile to.
class ResourceCompiler : public testing::Test {
protected:
    ResourceCompiler()
    {
        folder.Write("dot.png", std::string(kPng));
        // Byte 45 lies in the compressed data, behind an intact signature and header, so only a
        // check of the contents can tell that this image is broken.
        folder.Write("broken.png", std::string(kPng).replace(45, 1, "\xFF"));
        // The length is given because the data contains a zero byte, at which a plain literal
        // would end.
        folder.Write("data.bin", std::string("a\0\r\n", 4));
        folder.Write("ids.rc", "#define MAIN 100\n#define TITLE \"Title\"\n#define STYLE_OF_ALL (WS_BORDER | 1)\n");
    }

    // "" or the error.
    std::string Compile(const std::string& text)
    {
        folder.Write("a.rc", text);
        try {
            SourceReader source(folder.Real("a.rc"));
            EXPECT_TRUE(table.Read(CompileResources(source)));
            return "";
        } catch (const SourceError& error) {
            // Cuts off the path of the folder, so that a message starts with the bare file name,
            // also if the error is in an included file.
            return std::string(error.what()).substr(folder.Real("").size());
        }
    }

    std::string Bytes(ResourceKey type, ResourceKey name) const
    {
        const ResourceEntry* const entry = table.Find(type, name);
        // A missing entry thus differs from one that is there but empty.
        return entry ? std::string(entry->bytes) : "(none)";
    }

    TemporaryFolder folder;
    ResourceTable table;
};

TEST_F(ResourceCompiler, MakesTextsAndData)
{
    // The script starts with a byte order mark and mixes line ends. It also has a quote inside a
    // comment and slashes inside a text, neither of which may count.
    ASSERT_EQ(
        Compile("\xEF\xBB\xBF#include \"ids.rc\"\r\n"
                "STRINGTABLE { MAIN, TITLE  101 \"\u20AC \\\"a\\\" \"\"b\"\"\\t\\x41\\101\" /* \n */ \" // on\" }\n"
                "MAIN RCDATA BEGIN 1, -2 3L 'ZNTU' \"ab\\0\" END // \"\n"
                "two PiPL \"data.bin\"\n"
                "1 ICON \"dot.png\"\n"
                "1 CURSOR \"dot.png\", 3, -1\n"),
        "");
    EXPECT_EQ(Bytes(RT_STRING, 100), "Title");
    // Texts are stored in Windows-1252, where the euro sign is 0x80. A doubled quote gives one
    // quote, and \\x41 and \\101 are both an A, in hexadecimal and octal.
    EXPECT_EQ(Bytes(RT_STRING, 101), "\x80 \"a\" \"b\"\tAA // on");
    // Plain numbers take 2 bytes and those with an L take 4. A code of four characters is a
    // little-endian number, so 'ZNTU' is stored backwards. That makes 2 + 2 + 4 + 4 + 3 = 15
    // bytes.
    EXPECT_EQ(Bytes(RT_RCDATA, 100), std::string("\1\0\xFE\xFF\3\0\0\0UTNZab\0", 15));
    EXPECT_EQ(Bytes("PiPL", "TWO"), std::string("a\0\r\n", 4));
    EXPECT_EQ(Bytes(RT_ICON, 1), kPng);
    // The hot spot goes in front of the image as two words, and -1 becomes FF FF.
    EXPECT_EQ(Bytes(RT_CURSOR, 1), std::string("\3\0\xFF\xFF", 4) + std::string(kPng));
}

TEST_F(ResourceCompiler, TakesItsNamesFromAHeaderOfTheCode)
{
    folder.Write("ids.h", "#pragma once\nenum Group {\n    kErrors = 151, // why\n\n    kFirst = 1,\n};\n"
                          "constexpr int kNext = kFirst + 1;\n");
    ASSERT_EQ(Compile("#include \"ids.h\"\nSTRINGTABLE GROUP kErrors { kFirst \"a\" kNext \"b\" }"), "");
    // The group is multiplied by 100: 151 * 100 + 1 = 15101. The second name comes from an
    // expression with the first.
    EXPECT_EQ(Bytes(RT_STRING, 15101), "a");
    EXPECT_EQ(Bytes(RT_STRING, 15102), "b");
    EXPECT_EQ(Compile("enum Group {\n    kErrors,\n};"), "a.rc:2: error: a name needs its value");
}

TEST_F(ResourceCompiler, MakesMenusAndAccelerators)
{
    ASSERT_EQ(
        Compile("1 MENU BEGIN\n"
                "  POPUP \"&File\", GRAYED BEGIN MENUITEM \"***\", 133 MENUITEM SEPARATOR END\n"
                "  MENUITEM \"&Help\\tF1\", 200, CHECKED, INACTIVE\n"
                "END\n"
                "1 ACCELERATORS BEGIN \"n\", 200, VIRTKEY, CONTROL  VK_F1, 201, VIRTKEY, SHIFT, ALT  \"^C\", 202 END"),
        "");
    // MF_END marks the last item of each level: the separator ends the popup and Help ends the
    // menu. The popup has an id of 0.
    const struct {
        uint32_t flags;
        uint16_t id;
        const char* text;
    } items[] = {{MF_POPUP | MF_GRAYED, 0, "&File"},
                 {0, 133, "***"},
                 {MF_SEPARATOR | MF_END, 0, ""},
                 {MF_CHECKED | MF_DISABLED | MF_END, 200, "&Help\tF1"}};
    const std::string menu = Bytes(RT_MENU, 1), keys = Bytes(RT_ACCELERATOR, 1);
    RecordReader reader(menu.data(), menu.size());
    for (const auto& item : items) {
        EXPECT_EQ(reader.Word(), item.flags) << item.text;
        EXPECT_EQ(reader.Word(), item.id);
        EXPECT_EQ(reader.Text(), item.text);
    }
    EXPECT_TRUE(reader.IsAtEnd() && reader.IsGood());

    RecordReader accelerators(keys.data(), keys.size());
    // Each accelerator is four words: flags, key, id and 0. The letter of a virtual key is stored
    // as a capital, while \"^C\" becomes the control character 3 without any flags.
    for (const int word :
         {FVIRTKEY | FCONTROL, int('N'), 200, 0, FVIRTKEY | FSHIFT | FALT, VK_F1, 201, 0, 0, 3, 202, 0})
        EXPECT_EQ(accelerators.Word(), word);
    EXPECT_TRUE(accelerators.IsAtEnd() && accelerators.IsGood());
}

TEST_F(ResourceCompiler, MakesDialogs)
{
    ASSERT_EQ(Compile("#include \"ids.rc\"\n"
                      "5 DIALOG -1, 2, 30, 40 STYLE WS_POPUP EXSTYLE WS_EX_TOOLWINDOW CAPTION TITLE FONT 9, \"Arial\"\n"
                      "BEGIN\n"
                      "  PUSHBUTTON \"&Go\", 1, 2, 3, 4, 5, NOT WS_TABSTOP | WS_GROUP\n"
                      "  EDITTEXT 2, 2, 3, 4, 5, ES_RIGHT, WS_EX_CLIENTEDGE\n"
                      "  ICON 100, IDC_STATIC, 2, 3\n"
                      "  CONTROL 7, 3, \"STATIC\", SS_BITMAP | NOT WS_VISIBLE, 2, 3, 4, 5\n"
                      "END"),
              "");
    const std::string dialog = Bytes(RT_DIALOG, 5);
    RecordReader reader(dialog.data(), dialog.size());
    // The caption adds WS_CAPTION to the style that the script gives.
    EXPECT_EQ(reader.LongWord(), WS_POPUP | WS_CAPTION);
    EXPECT_EQ(reader.LongWord(), WS_EX_TOOLWINDOW);
    // The position and size are followed by the number of controls, 4.
    for (const int number : {-1, 2, 30, 40, 4})
        EXPECT_EQ(reader.SignedWord(), number);
    EXPECT_EQ(reader.Text(), "");
    EXPECT_EQ(reader.Text(), "Title");
    EXPECT_EQ(reader.Word(), 9);
    EXPECT_EQ(reader.Text(), "Arial");
    // NOT takes a style away from the defaults, so the button loses its WS_TABSTOP. An icon
    // without a size has a width of 0, the id of IDC_STATIC is stored as 0xFFFF, and numbers in
    // place of a text are kept as digits.
    const struct {
        uint32_t style, exStyle;
        int32_t width;
        uint16_t id;
        const char *className, *text;
    } controls[] = {{WS_CHILD | WS_VISIBLE | WS_GROUP, 0, 4, 1, "BUTTON", "&Go"},
                    {WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP | ES_RIGHT, WS_EX_CLIENTEDGE, 4, 2, "EDIT", ""},
                    {WS_CHILD | WS_VISIBLE | SS_ICON, 0, 0, 0xFFFF, "STATIC", "100"},
                    {WS_CHILD | SS_BITMAP, 0, 4, 3, "STATIC", "7"}};
    for (const auto& control : controls) {
        EXPECT_EQ(reader.LongWord(), control.style) << control.text;
        EXPECT_EQ(reader.LongWord(), control.exStyle);
        // These are x = 2 and y = 3. Their sum is compared because the order in which the two
        // calls run isn't fixed.
        EXPECT_EQ(reader.Word() + reader.Word(), 5);
        EXPECT_EQ(reader.SignedWord(), control.width);
        // The height has to be read to reach the id, but isn't compared.
        reader.Word();
        EXPECT_EQ(reader.Word(), control.id);
        EXPECT_EQ(reader.Text(), control.className);
        EXPECT_EQ(reader.Text(), control.text);
    }
    EXPECT_TRUE(reader.IsAtEnd() && reader.IsGood());
}

TEST_F(ResourceCompiler, ErrorsNameFileAndLine)
{
    folder.Write("wrong.rc", "\n\n1 MENU BEGIN END\n");
    folder.Write("loop.rc", "#include \"loop.rc\"\n");
    // Only the start of each message is compared. The line is that of the faulty part: a missing
    // image on the second line is reported there, and a fault in an included file under that
    // file's name. A text without an end is reported where it begins.
    const struct {
        const char *source, *error;
    } cases[] = {
        {"STRINGTABLE\nBEGIN\n 1 \"a\"\n 1 \"b\"\nEND", "a.rc:4: error: the same resource is at"},
        {"STRINGTABLE BEGIN 70000 \"a\" END", "a.rc:1: error: the number doesn't fit in 16 bits"},
        {"STRINGTABLE BEGIN 1 \"\u4E2D\" END", "a.rc:1: error: Windows-1252 has no \"\u4E2D\""},
        {"STRINGTABLE BEGIN 1 \"a\n\" END", "a.rc:1: error: a text has no end"},
        {"STRINGTABLE BEGIN 1 \"a\\q\" END", "a.rc:1: error: unknown character after a backslash"},
        {"STRINGTABLE BEGIN 1 \"a\\\" END", "a.rc:1: error: a text has no end"},
        {"STRINGTABLE\nBEGIN 1 \"a\"", "a.rc:2: error: END is missing"},
        {"\n#include \"wrong.rc\"", "wrong.rc:3: error: a menu needs an item"},
        {"#include \"loop.rc\"", "loop.rc:1: error: files include each other"},
        {"\n#include \"none.rc\"", "a.rc:2: error: cannot read"},
        {"#if 1", "a.rc:1: error: only #include"},
        {"1 MENU BEGIN MENUITEM \"a\", ID_NONE END", "a.rc:1: error: \"ID_NONE\" is not known"},
        {"1 MENU BEGIN MENUITEM \"a\", 1, GREY END", "a.rc:1: error: an option is missing"},
        {"1 ACCELERATORS BEGIN \";\", 1, VIRTKEY END", "a.rc:1: error: only letters and digits"},
        {"1 DIALOG 1, 2, 3\nBEGIN END", "a.rc:2: error: a comma is missing"},
        {"1 DIALOG 1, 2, 3, 4\nBEGIN\nLTEX \"a\"\nEND", "a.rc:3: error: a control is missing"},
        {"1 RCDATA BEGIN 70000 END", "a.rc:1: error: a number of more than 16 bits ends with L"},
        {"1 RCDATA BEGIN 0x123456789 END", "a.rc:1: error: \"0x123456789\" is no number of 32 bits"},
        {"1 RCDATA BEGIN 'ab' END", "a.rc:1: error: a code has four characters"},
        {"1 ICON\n\"none.png\"", "a.rc:2: error: cannot read"},
        {"1 ICON \"data.bin\"", "a.rc:1: error: no PNG that can be read"},
        {"1 BITMAP \"broken.png\"", "a.rc:1: error: no PNG that can be read"},
        {"/* \n", "a.rc:1: error: a comment has no end"},
        {"1", "a.rc:1: error: a type is missing"},
    };
    // The second call runs only if the check fails, to show the message that came instead.
    for (const auto& c : cases)
        EXPECT_TRUE(Compile(c.source).starts_with(c.error)) << c.source << "\n  " << Compile(c.source);
}
