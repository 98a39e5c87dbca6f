/*
 * Knows the paper sizes and finds the printers of the printing service, with a PostScript file as
 * the choice when there are none. FindPrinters asks the service through lpstat and keeps the
 * answer in known, which DefaultPrinter and IsPrinterThere use to avoid running programs again.
 * Under a shell script its list stands in for the service and is read afresh each time.
 */
#include "Platform/Shell/Printers.h"

#include "Platform/Kernel/Processes.h"
#include "Platform/Shell/RunProgram.h"
#include "Platform/Shell/ShellScript.h"

#include <algorithm>
#include <langinfo.h>
#include <locale.h>
#include <optional>
#include <sstream>

using namespace std::chrono_literals;

static std::optional<std::vector<std::string>> known;

template<size_t size>
static void CopyName(char (&to)[size], const std::string& name)
{
    to[name.copy(to, size - 1)] = 0;
}

const std::vector<Paper>& Papers()
{
    static const std::vector<Paper> papers = {
        {"A5", 1480, 2100, false},    {"A4", 2100, 2970, false},   {"A3", 2970, 4200, false},
        {"Letter", 2159, 2794, true}, {"Legal", 2159, 3556, true}, {"Tabloid", 2794, 4318, true},
    };
    return papers;
}

void SetPaper(DeviceMode& mode, const Paper& paper)
{
    CopyName(mode.paper, paper.name);
    mode.paperWidth = paper.width;
    mode.paperHeight = paper.height;
}

// Where people write on Letter, the locale says that sheets are 279 mm high.
static bool IsOnLetter()
{
    const locale_t locale = newlocale(LC_PAPER_MASK, "", nullptr);
    if (!locale)
        return false;
    // This item comes back as a number in place of a pointer, and only its low 32 bits count.
    const intptr_t height = reinterpret_cast<intptr_t>(nl_langinfo_l(_NL_PAPER_HEIGHT, locale));
    freelocale(locale);
    return static_cast<int32_t>(height) == 279;
}

DeviceMode UsualDeviceMode()
{
    const std::string name = IsOnLetter() ? "Letter" : "A4";
    DeviceMode mode;
    // Both names are in Papers(), so the search finds one; another name chosen above has to be
    // there too.
    SetPaper(mode, *std::find_if(Papers().begin(), Papers().end(), [&](const Paper& p) { return p.name == name; }));
    return mode;
}

DeviceNames FilePrinter()
{
    DeviceNames names;
    CopyName(names.driver, kFileDriver);
    CopyName(names.device, "PostScript file");
    return names;
}

DeviceNames ServicePrinter(const std::string& name)
{
    DeviceNames names;
    CopyName(names.driver, kServiceDriver);
    CopyName(names.device, name);
    return names;
}

bool IsFilePrinter(const DeviceNames& names)
{
    return std::string_view(names.driver) == kFileDriver;
}

static std::vector<std::string> AskService()
{
    if (const ShellScript* const script = CurrentShellScript())
        return script->printers;
    if (FindProgram("lpstat").empty())
        return {};
    std::vector<std::string> printers;
    std::istringstream names(RunProgram({"lpstat", "-e"}, 3s).output);
    // A name too long for DeviceNames would be cut and no longer match its printer, so it is left
    // out.
    for (std::string name; std::getline(names, name);)
        if (!name.empty() && name.size() < sizeof DeviceNames::device)
            printers.push_back(name);
    // "system default destination: Name"
    const std::string answer = printers.empty() ? "" : RunProgram({"lpstat", "-d"}, 3s).output;
    const size_t colon = answer.find(": ");
    // In the example the colon is at 26 and the end of the line at 32, which leaves the 4
    // characters of "Name".
    const std::string usual = colon == std::string::npos ? "" : answer.substr(colon + 2, answer.find('\n') - colon - 2);
    // The usual printer moves to the front, where DefaultPrinter looks for it; the others keep
    // their order.
    std::stable_partition(printers.begin(), printers.end(), [&](const std::string& name) { return name == usual; });
    return printers;
}

std::vector<std::string> FindPrinters()
{
    known = AskService();
    return *known;
}

DeviceNames DefaultPrinter()
{
    const std::vector<std::string> printers = known && !CurrentShellScript() ? *known : FindPrinters();
    return printers.empty() ? FilePrinter() : ServicePrinter(printers[0]);
}

bool IsPrinterThere(const std::string& name)
{
    const auto isKnown = [&] { return known && std::find(known->begin(), known->end(), name) != known->end(); };
    if (isKnown() && !CurrentShellScript())
        return true;
    // A printer may have been added since the last answer, so an unknown name is worth asking
    // again.
    FindPrinters();
    return isKnown();
}
