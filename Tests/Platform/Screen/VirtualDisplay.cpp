/*
 * Starts an Xvfb server and changes what programs on it meet. The constructor points DISPLAY at
 * the server, and the other methods rely on that: they open a short connection with
 * XOpenDisplay(nullptr) or run tools through the shell, which inherit the variable. DISPLAY
 * belongs to the whole process, so displays that overlap must end in reverse order for the earlier
 * value to come back.
 */
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <X11/XKBlib.h>
#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xrandr.h>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

VirtualDisplay::VirtualDisplay(PixelSize size)
{
    if (const char* display = std::getenv("DISPLAY"))
        before = display;
    int number[2];
    if (pipe(number) != 0)
        return;
    const std::string screen = std::to_string(size.width) + "x" + std::to_string(size.height) + "x24";
    // Xvfb gets the write end by its number, which stays open across exec because pipe sets no
    // close-on-exec flag.
    const std::string answerTo = std::to_string(number[1]);
    server = fork();
    if (server == 0) {
        // It neither outlives the test nor keeps open where the test's output goes.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        const int nowhere = open("/dev/null", O_RDWR);
        for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
            dup2(nowhere, stream);
        // The server picks a free display number and writes it to -displayfd once it is ready.
        // Without -noreset it would start afresh when its last client leaves, and what SetKeyboard
        // or SetResource had set would be gone.
        execlp("Xvfb", "Xvfb", "-displayfd", answerTo.c_str(), "-screen", "0", screen.c_str(), "-nolisten", "tcp",
               "-noreset", static_cast<char*>(nullptr));
        _exit(127);
    }
    // This copy has to go before the read, or a server that fails to start would leave the read
    // waiting for ever.
    close(number[1]);
    char text[16] = {};
    const ssize_t length = read(number[0], text, sizeof text - 1);
    close(number[0]);
    if (length <= 0) { // it could not start
        waitpid(server, nullptr, 0);
        server = 0;
        return;
    }
    // From "99\n" atoi takes 99, and DISPLAY becomes ":99".
    setenv("DISPLAY", (":" + std::to_string(std::atoi(text))).c_str(), 1);
}

VirtualDisplay::~VirtualDisplay()
{
    if (server > 0) {
        // SIGTERM gives the server the chance to remove its lock file and socket.
        kill(server, SIGTERM);
        waitpid(server, nullptr, 0);
    }
    before.empty() ? unsetenv("DISPLAY") : setenv("DISPLAY", before.c_str(), 1);
}

bool VirtualDisplay::Do(const std::string& actions) const
{
    // The string goes through the shell, so its quoting rules apply. Commands that take more than
    // 20 seconds are cut off and count as failed.
    return std::system(("timeout 20 xdotool " + actions).c_str()) == 0;
}

bool VirtualDisplay::StartWindowManager() const
{
    // openbox runs in the background, so the answer comes from the last command: whether
    // get_desktop succeeds within 20 seconds, which takes a window manager that has published the
    // current desktop.
    return std::system("exec >/dev/null 2>&1; command -v openbox || exit 1; openbox --sm-disable & "
                       "timeout 20 sh -c 'until xdotool get_desktop; do sleep 0.05; done'") == 0;
}

void VirtualDisplay::SetKeyboard(const std::string& layouts, uint32_t current) const
{
    std::system(("setxkbmap '" + layouts + "'").c_str());
    if (Display* display = XOpenDisplay(nullptr)) {
        // A locked group stays in the server after this connection closes. It counts the layouts
        // just set: 1 picks "de" from "us,de".
        XkbLockGroup(display, XkbUseCoreKbd, current);
        XCloseDisplay(display);
    }
}

void VirtualDisplay::SetMonitors(const std::vector<PixelRect>& monitors) const
{
    Display* const display = XOpenDisplay(nullptr);
    for (size_t i = 0; display && i < monitors.size(); ++i) {
        XRRMonitorInfo* const monitor = XRRAllocateMonitor(display, 0);
        // The index serves as the name, because RandR replaces a monitor when another of the same
        // name is set.
        monitor->name = XInternAtom(display, std::to_string(i).c_str(), False);
        monitor->x = monitors[i].left;
        monitor->y = monitors[i].top;
        monitor->width = monitors[i].Width();
        monitor->height = monitors[i].Height();
        XRRSetMonitor(display, DefaultRootWindow(display), monitor);
        XRRFreeMonitors(monitor);
    }
    if (display)
        XCloseDisplay(display);
}

void VirtualDisplay::SetResource(const std::string& line) const
{
    if (Display* display = XOpenDisplay(nullptr)) {
        // The property is replaced as a whole, so only the line set last is in force.
        XChangeProperty(display, DefaultRootWindow(display), XA_RESOURCE_MANAGER, XA_STRING, 8, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(line.data()), static_cast<int>(line.size()));
        XCloseDisplay(display);
    }
}

uint32_t VirtualDisplay::PixelAt(PixelPoint point) const
{
    Display* display = XOpenDisplay(nullptr);
    if (!display)
        return 0;
    // The point must lie on the screen; XGetImage answers others with an X error.
    XImage* image = XGetImage(display, DefaultRootWindow(display), point.x, point.y, 1, 1, AllPlanes, ZPixmap);
    const uint32_t pixel = image ? static_cast<uint32_t>(XGetPixel(image, 0, 0)) & 0xFFFFFF : 0;
    if (image)
        XDestroyImage(image);
    XCloseDisplay(display);
    return pixel;
}

std::string OutputOf(const std::string& command)
{
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    char text[4096];
    // A count of 0 means the end of the output or an error. The command's exit status is not
    // passed on, and the result is empty when popen fails.
    for (size_t count; pipe && (count = std::fread(text, 1, sizeof text, pipe)) > 0;)
        output.append(text, count);
    if (pipe)
        pclose(pipe);
    return output;
}

// The leak checker asks for this: what the desktop's own libraries keep until the end is not ours.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions()
{
    return "leak:libdbus-1\n";
}
