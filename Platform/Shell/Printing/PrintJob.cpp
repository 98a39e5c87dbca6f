/*
 * Turns a print job into a PostScript document and delivers it to a file, to the print service
 * through `lp`, or to a running shell script. StartDocument settles the printer and the target and
 * opens `out`; pages are then bracketed by StartPage and EndPage, and EndDocument writes the
 * trailer and delivers. `out` is the sign of a running job: it is set only between a successful
 * StartDocument and the end, and the other steps check it directly or through `isOnPage`.
 * CreateDCA wraps such a job in a device context.
 */
#include "Platform/Shell/Printing/PrintJob.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/TextCode.h"
#include "Platform/Shell/Files/FileTypes.h"
#include "Platform/Shell/MessageDialog.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Platform/Shell/RunProgram.h"
#include "Platform/Shell/ShellScript.h"

#include <cmath>
#include <cstring>
#include <future>
#include <sstream>

using namespace std::chrono_literals;

static constexpr int32_t kResolution = 600;         // pixels per inch
static constexpr int32_t kMargin = kResolution / 4; // what hardly any printer reaches
static constexpr int32_t kDone = 1, kFailed = 0;

// An inch is 254 tenths of a millimetre, so A4's width of 2100 gives 2100 * 600 / 254 = 4960.6,
// rounded to 4961 pixels.
static int32_t ToPixels(int32_t tenthsOfMillimetre)
{
    return static_cast<int32_t>(std::lround(tenthsOfMillimetre * double(kResolution) / 254));
}

static double ToPoints(int32_t pixels)
{
    return pixels * 72.0 / kResolution;
}

// A job that is destroyed before EndDocument is dropped: nothing of it is delivered.
PrintJob::~PrintJob()
{
    if (out)
        Abandon();
}

PixelSize PrintJob::Sheet() const
{
    // The mode holds the paper upright, so landscape only swaps the sides: A4 becomes 7016 by 4961
    // pixels.
    const PixelSize upright = {ToPixels(mode.paperWidth), ToPixels(mode.paperHeight)};
    return mode.orientation == kLandscape ? PixelSize{upright.height, upright.width} : upright;
}

int32_t PrintJob::Capability(int32_t item)
{
    switch (item) {
    case TECHNOLOGY:
        return DT_RASPRINTER;
    case LOGPIXELSX:
    case LOGPIXELSY:
        return kResolution;
    case PHYSICALWIDTH:
        return Sheet().width;
    case PHYSICALHEIGHT:
        return Sheet().height;
    case PHYSICALOFFSETX:
    case PHYSICALOFFSETY:
        return kMargin;
    // The margin is taken off both sides: upright A4 leaves 4961 - 2 * 150 = 4661 pixels.
    case HORZRES:
        return Sheet().width - 2 * kMargin;
    case VERTRES:
        return Sheet().height - 2 * kMargin;
    case BITSPIXEL:
        return 32;
    case PLANES:
        return 1;
    case NUMCOLORS:
        return -1;
    default:
        return 0;
    }
}

// Where the output goes.

// The default printer has no name before the print service has told it.
bool PrintJob::FindPrinter()
{
    if (*names.device)
        return true;
    // Waits until the service has answered or the user gives up. After giving up, the device name
    // can still be empty, and the job must not start without one.
    const bool isKnown =
        AwaitOrCancel("Print", "The print service has not told yet which printers there are.", HasPrintServiceAnswered);
    names = DefaultPrinter();
    return isKnown && *names.device;
}

// A saved document has the title of its file, whose extension is not wanted here.
static std::string FileNameFor(const char* title)
{
    constexpr std::size_t kLongestExtension = 4;
    std::string name = title && *title ? title : "Document";
    // The extra 1 is the dot: "Report.doc" loses 3 + 1 characters and becomes "Report". A name
    // that is nothing but an extension, such as ".doc", stays, since the result would be empty.
    if (const std::string extension = ExtensionOf(name);
        !extension.empty() && extension.size() <= kLongestExtension && extension.size() + 1 < name.size())
        name.resize(name.size() - extension.size() - 1);
    for (char& character : name)
        if (static_cast<uint8_t>(character) < ' ' || std::strchr("\\/:", character))
            character = '-';
    return name.substr(0, 200) + ".ps";
}

static void Complain(const std::string& text)
{
    ShowMessage(GetActiveWindow(), "Print", text, IDI_EXCLAMATION);
}

// A file named by the document goes before one named by the printer's port, and only without
// either is the user asked. False means that the user cancelled, and StartDocument then fails
// without a message.
bool PrintJob::ChooseFile(const PrintDocument& document)
{
    if (document.outputFile || *names.port) {
        file = document.outputFile ? document.outputFile : names.port;
        return true;
    }
    char path[kLongestPath] = "";
    FileNameFor(document.name).copy(path, sizeof path - 1);
    FileDialogRecord record;
    record.owner = GetActiveWindow();
    record.title = "Print to File";
    record.filter = "PostScript (*.ps)\0*.ps\0";
    record.filterIndex = 1;
    record.defaultExtension = "ps";
    record.file = path;
    record.fileSize = sizeof path;
    record.flags = OFN_EXPLORER | OFN_OVERWRITEPROMPT | OFN_HIDEREADONLY | OFN_PATHMUSTEXIST;
    // `path` is both the proposal and the answer, so after a refusal the dialog opens again with
    // the name that was just chosen.
    while (GetSaveFileNameA(&record)) {
        file = path;
        if (!IsFileOfDocument(path))
            return true;
        Complain("This file is open. Choose another name:\n" + ShownPath(path));
    }
    return false;
}

std::unique_ptr<std::ostream> PrintJob::OpenOutput()
{
    if (CurrentShellScript())
        return std::make_unique<std::ostringstream>();
    // What goes to the print service lies in a folder that only the user may enter, and never takes its place.
    const std::string spool = UserRuntimeFolder();
    draft = std::make_unique<FileDraft>(!file.empty() ? file : spool.empty() ? "" : ProgramPath(spool + "/print"));
    return draft->Failure() ? nullptr : draft->Open(kBinaryStream);
}

void PrintJob::Abandon()
{
    out.reset();
    draft.reset();
}

// Hands what was written to its printer.
PrintJob::Delivery PrintJob::Deliver()
{
    if (ShellScript* const script = CurrentShellScript()) {
        // The cast relies on OpenOutput having made a string stream under the same condition; the
        // two must be changed together.
        script->printedDocuments.push_back(static_cast<std::ostringstream&>(*out).str());
        return Delivery::kDone;
    }
    // The stream is closed before the draft is asked about failures, so that errors while writing
    // out the last bytes can still show.
    out.reset();
    if (file.empty() && !draft->Failure())
        return SendToService();
    return !file.empty() && draft->TakePlace() ? Delivery::kDone : Delivery::kRefused;
}

// Runs `lp` on another thread, so that the user can cancel while it works. The draft must outlive
// this call because `lp` reads it by its path; EndDocument abandons it only after delivery.
PrintJob::Delivery PrintJob::SendToService()
{
    std::stop_source stop;
    const std::vector<std::string> command = {"lp",
                                              "-d",
                                              names.device,
                                              "-t",
                                              title,
                                              "-n",
                                              std::to_string(std::max(1, mode.copies)),
                                              "-o",
                                              std::string("media=") + mode.paper,
                                              RealPath(draft->Path().c_str())};
    std::future<ProgramResult> sending = std::async(std::launch::async, RunProgram, command, 60s, stop.get_token());
    const bool isAnswered =
        AwaitOrCancel("Print", std::string("The printer \"") + names.device + "\" does not answer yet.",
                      [&] { return sending.wait_for(0s) == std::future_status::ready; });
    // RunProgram notices the request at its next look and kills `lp`, so the wait in get() below
    // stays short.
    if (!isAnswered)
        stop.request_stop();
    // Success counts even if the user cancelled a moment too late. Otherwise a refusal and a
    // cancellation are kept apart, because only the refusal is reported to the user.
    return sending.get().succeeded ? Delivery::kDone : isAnswered ? Delivery::kRefused : Delivery::kCancelled;
}

// The job.

int32_t PrintJob::StartDocument(const PrintDocument& document)
{
    // One job at a time: a second start fails and leaves the running one alone.
    if (out || !FindPrinter())
        return kFailed;
    title = ToUtf8(document.name ? document.name : "");
    file.clear();
    if (IsFilePrinter(names) && !CurrentShellScript() && !ChooseFile(document))
        return kFailed;
    out = OpenOutput();
    if (!out) {
        Complain(file.empty() ? "There is no room for the document that is to be printed."
                              : "This file cannot be written:\n" + ShownPath(file.c_str()));
        return kFailed;
    }
    pages = 0;
    WriteHeader();
    return kDone;
}

void PrintJob::WriteHeader()
{
    std::string plainTitle;
    for (const char character : title)
        plainTitle += character >= ' ' && character < 0x7F ? character : '?';
    // The number of pages is known only at the end, so the header defers it to the trailer. The
    // box is rounded up to whole points to cover the sheet: 4961 pixels are 595.32 points and give
    // 596.
    const PixelSize sheet = Sheet();
    *out << "%!PS-Zentu-3.0\n%%Title: " << plainTitle.substr(0, 200) << "\n%%Pages: (atend)\n%%BoundingBox: 0 0 "
         << std::lround(std::ceil(ToPoints(sheet.width))) << ' ' << std::lround(std::ceil(ToPoints(sheet.height)))
         << "\n%%EndComments\n";
}

// Moves the origin to the top left corner of the printable area and flips the y axis, since
// PostScript counts upwards from the bottom. On upright A4 the origin lies at 150 * 0.12 = 18
// points from the left and (7016 - 150) * 0.12 = 823.92 from the bottom, and 600 units then make
// 72 points. EndPage undoes this with the matching grestore.
int32_t PrintJob::StartPage()
{
    if (!out || isOnPage)
        return kFailed;
    isOnPage = true;
    ++pages;
    const PixelSize sheet = Sheet();
    *out << "%%Page: " << pages << ' ' << pages << "\n%%BeginPageSetup\n<< /PageSize [" << ToPoints(sheet.width) << ' '
         << ToPoints(sheet.height) << "] >> setpagedevice\ngsave\n"
         << ToPoints(kMargin) << ' ' << ToPoints(sheet.height - kMargin) << " translate 72 " << kResolution
         << " div dup neg scale\n%%EndPageSetup\n";
    return kDone;
}

int32_t PrintJob::EndPage()
{
    if (!isOnPage)
        return kFailed;
    isOnPage = false;
    *out << "\ngrestore\nshowpage\n";
    return kDone;
}

int32_t PrintJob::EndDocument()
{
    if (!out)
        return kFailed;
    // Closes a page that the program left open; without one the call changes nothing.
    EndPage();
    *out << "%%Trailer\n%%Pages: " << pages << "\n%%EOF\n";
    out->flush();
    // A write error anywhere in the document shows here at the latest, and a damaged document is
    // not delivered.
    const Delivery delivery = out->good() ? Deliver() : Delivery::kRefused;
    // The job is over before the complaint appears, whatever came of it; `file` is kept for the
    // text.
    Abandon();
    if (delivery == Delivery::kRefused)
        Complain(file.empty() ? std::string("The printer \"") + names.device + "\" did not take the document."
                              : "This file cannot be written:\n" + ShownPath(file.c_str()));
    return delivery == Delivery::kDone ? kDone : kFailed;
}

// Lets the program write its own PostScript into the document. Input for the passing escapes is a
// 16-bit byte count followed by that many bytes. The result is 0 for what is not supported, which
// includes missing input and scripts whose printers take no PostScript, and -1 when there is no
// job or the write fails.
int32_t PrintJob::Escape(int32_t escape, int32_t, const void* input, void*)
{
    const ShellScript* const script = CurrentShellScript();
    const bool isPassing = escape == PASSTHROUGH || escape == POSTSCRIPT_PASSTHROUGH;
    if ((script && !script->printersTakePostScript) || !input)
        return 0;
    if (escape == QUERYESCSUPPORT) {
        int32_t asked;
        std::memcpy(&asked, input, sizeof asked);
        return asked == QUERYESCSUPPORT || asked == PASSTHROUGH || asked == POSTSCRIPT_PASSTHROUGH;
    }
    if (!isPassing)
        return 0;
    uint16_t count;
    std::memcpy(&count, input, sizeof count);
    if (!out || !out->write(static_cast<const char*>(input) + sizeof count, count))
        return -1;
    // An empty block still returns 1, as 0 would read as "not supported".
    return std::max<int32_t>(1, count);
}

// Contexts.

DeviceContext CreateDCA(const char* driver, const char* device, const char* port, const DeviceMode* mode)
{
    DeviceNames names = FilePrinter();
    if (!driver || !device || (driver != std::string_view(kFileDriver) && driver != std::string_view(kServiceDriver)))
        return nullptr;
    // For the file driver the device name is not looked at. A service printer without a name is
    // accepted too, and FindPrinter settles it when the document starts.
    if (driver == std::string_view(kServiceDriver)) {
        if (!MayPrinterBeThere(device))
            return nullptr;
        names = ServicePrinter(device);
    }
    if (port)
        std::strncpy(names.port, port, sizeof names.port - 1);
    // A mode without a paper size would make an empty sheet, so the usual one replaces it as a
    // whole.
    const bool hasPaper = mode && mode->paperWidth > 0 && mode->paperHeight > 0;
    return CreatePrinterContext(std::make_unique<PrintJob>(names, hasPaper ? *mode : UsualDeviceMode()));
}

// An information context is an ordinary one here: nothing is opened or written before
// StartDocument.
DeviceContext CreateICA(const char* driver, const char* device, const char* port, const DeviceMode* mode)
{
    return CreateDCA(driver, device, port, mode);
}
