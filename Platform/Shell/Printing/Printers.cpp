/*
 * Knows the print service's printers, the usual paper and the printer that is a file.
 * AskPrintService starts QueryService on a thread, whose result arrives through `answer`;
 * HasPrintServiceAnswered moves it into `known`, from which the other functions read. The thread
 * itself touches neither variable, so they need no lock as long as one thread calls these
 * functions.
 */
#include "Platform/Shell/Printing/Printers.h"

#include "Platform/Kernel/Processes.h"
#include "Platform/Shell/RunProgram.h"
#include "Platform/Shell/ShellScript.h"

#include <algorithm>
#include <future>
#include <langinfo.h>
#include <locale.h>
#include <optional>
#include <sstream>
#include <thread>

using namespace std::chrono_literals;

namespace {

struct Service {
    std::vector<std::string> printers; // the default first
    bool hasDefault = false;
};
std::optional<Service> known; // as it last answered
std::future<Service> answer;  // that it still owes
// For each call of `lpstat`; a query makes up to two.
constexpr auto kPatience = 60s;

} // namespace

template<size_t size>
static void CopyName(char (&to)[size], const std::string& name)
{
    // copy() returns how many characters it wrote, at most size - 1, so the end mark lands right
    // behind them and a longer name is cut.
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
    // For this item glibc returns the number itself in place of a pointer, so it must not be read
    // as text.
    const intptr_t height = reinterpret_cast<intptr_t>(nl_langinfo_l(_NL_PAPER_HEIGHT, locale));
    freelocale(locale);
    return static_cast<int32_t>(height) == 279;
}

DeviceMode UsualDeviceMode()
{
    const std::string name = IsOnLetter() ? "Letter" : "A4";
    DeviceMode mode;
    // The result is dereferenced unchecked: both names above must stay in Papers().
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

static Service QueryService()
{
    Service service;
    std::istringstream names(RunProgram({"lpstat", "-e"}, kPatience).output);
    // A name too long for the record is left out, because CopyName would cut it and the service
    // would be asked for another printer.
    for (std::string name; std::getline(names, name);)
        if (!name.empty() && name.size() < sizeof DeviceNames::device)
            service.printers.push_back(name);
    if (service.printers.empty())
        return service;
    // "system default destination: Name"
    const std::string usual = RunProgram({"lpstat", "-d"}, kPatience).output;
    const size_t colon = usual.find(": ");
    // With "system default destination: Laser" the colon is at 26 and the name starts at 28.
    // Without a colon the name is empty and matches no printer.
    const std::string name = colon == std::string::npos ? "" : usual.substr(colon + 2, usual.find('\n') - colon - 2);
    // Brings the default to the front and keeps the order of the rest; DefaultPrinter takes the
    // first entry when `hasDefault` is set.
    const auto others = std::stable_partition(service.printers.begin(), service.printers.end(),
                                              [&](const std::string& printer) { return printer == name; });
    service.hasDefault = others != service.printers.begin();
    return service;
}

// A script or a missing `lpstat` settles the answer at once. Otherwise a query starts only if none
// is under way, so repeated calls do not pile up threads.
void AskPrintService()
{
    if (const ShellScript* const script = CurrentShellScript())
        known = {script->printers, !script->printers.empty()};
    else if (FindProgram("lpstat").empty())
        known = Service();
    else if (HasPrintServiceAnswered()) {
        // Unlike a future from std::async, one from a packaged task does not wait for its thread
        // when it is destroyed.
        std::packaged_task<Service()> query(QueryService);
        answer = query.get_future();
        std::thread(std::move(query)).detach(); // the program's end does not wait for it
    }
}

bool HasPrintServiceAnswered()
{
    // get() leaves the future invalid, which is what marks the answer as received. Before the
    // first question this is true as well.
    if (answer.valid() && answer.wait_for(0s) == std::future_status::ready)
        known = answer.get();
    return !answer.valid();
}

// A script may change its printers at any time.
static const std::optional<Service>& KnownService()
{
    if (!known || CurrentShellScript())
        AskPrintService();
    HasPrintServiceAnswered();
    return known;
}

std::vector<std::string> KnownPrinters()
{
    return KnownService() ? known->printers : std::vector<std::string>();
}

DeviceNames DefaultPrinter()
{
    if (!KnownService())
        return ServicePrinter("");
    return known->hasDefault ? ServicePrinter(known->printers[0]) : FilePrinter();
}

// Gives the benefit of the doubt: a printer is ruled out only once the service has answered
// without naming it.
bool MayPrinterBeThere(const std::string& name)
{
    return name.empty() || !KnownService() || std::ranges::find(known->printers, name) != known->printers.end();
}
