/*
 * Answers requests for a selection by writing the data into a property of the asking window and
 * then sending it a SelectionNotify. Data above the limit are only announced there; they wait in
 * `transfers`, and Take sends a piece whenever the receiver has deleted the one before. The caller
 * must pass on PropertyNotify and DestroyNotify events of other programs' windows, or transfers
 * neither go on nor end.
 */
#include "Platform/Screen/SelectionSender.h"

#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Screen/WindowProperty.h"

#include <X11/Xatom.h>
#include <algorithm>

// In bytes. Data of exactly this size still go in one write.
static constexpr size_t kLargestPiece = 256 * 1024;

// U+00E9 becomes the byte E9, while U+20AC has no place in Latin-1 and becomes a question mark.
static std::string Utf8ToLatin1(std::string_view text)
{
    std::string result;
    while (!text.empty()) {
        const char32_t codePoint = TakeCodePoint(text);
        result += codePoint <= 0xFF ? static_cast<char>(codePoint) : '?';
    }
    return result;
}

void SelectionSender::Answer(const XSelectionRequestEvent& request, std::vector<ClipboardItem>* offered)
{
    const Atom property = request.property ? request.property : request.target; // old programs leave it out
    // The data must be in the property before the notice goes out, because the receiver reads it
    // on that notice.
    const bool isGiven = offered && Provide(request.target, {request.requestor, property}, *offered);
    XEvent answer = {};
    answer.xselection = {SelectionNotify,
                         0,
                         True,
                         display,
                         request.requestor,
                         request.selection,
                         request.target,
                         isGiven ? property : Atom{None},
                         request.time};
    // With an empty event mask the event goes to the program that created the window.
    XSendEvent(display, request.requestor, False, 0, &answer);
}

// The extra names for text must match those that ProvideText serves, or a program is promised what
// it then can't get.
std::vector<Atom> SelectionSender::TargetsOf(const std::vector<ClipboardItem>& offered) const
{
    std::vector<Atom> atoms = {AtomOf("TARGETS"), AtomOf("MULTIPLE")};
    for (const ClipboardItem& item : offered) {
        atoms.push_back(AtomOf(item.type));
        if (item.type == kTextType)
            for (const char* name : {"UTF8_STRING", "TEXT", "STRING", "text/plain"})
                atoms.push_back(AtomOf(name));
    }
    return atoms;
}

bool SelectionSender::Provide(Atom target, const Place& place, std::vector<ClipboardItem>& offered)
{
    if (target == AtomOf("TARGETS"))
        return WriteAtoms(place, XA_ATOM, TargetsOf(offered)), true;
    if (target == AtomOf("MULTIPLE"))
        return ProvideSeveral(place, offered);
    for (ClipboardItem& item : offered) {
        // Data() is called only for the item that was asked for, so the others need not be made
        // yet.
        if (target == AtomOf(item.type))
            return Send(place, target, item.Data());
        if (item.type == kTextType && ProvideText(target, place, item))
            return true;
    }
    return false;
}

// The property lists pairs of a target and the property for it. Those that can't be had lose theirs.
bool SelectionSender::ProvideSeveral(const Place& place, std::vector<ClipboardItem>& offered)
{
    std::vector<Atom> pairs = WordsOf(display, place.window, place.property);
    // An odd word at the end is ignored. MULTIPLE within MULTIPLE is turned down, since it could
    // otherwise call itself without end.
    for (size_t i = 0; i + 1 < pairs.size(); i += 2)
        if (pairs[i] == AtomOf("MULTIPLE") || !Provide(pairs[i], {place.window, pairs[i + 1]}, offered))
            pairs[i + 1] = None;
    WriteAtoms(place, AtomOf("ATOM_PAIR"), pairs);
    return !pairs.empty();
}

bool SelectionSender::ProvideText(Atom target, const Place& place, ClipboardItem& text)
{
    if (target == XA_STRING)
        return Send(place, XA_STRING, Utf8ToLatin1(text.Data()));
    // TEXT leaves the encoding to the owner, so the answer carries the type that was really used.
    if (target == AtomOf("UTF8_STRING") || target == AtomOf("TEXT"))
        return Send(place, AtomOf("UTF8_STRING"), text.Data());
    return target == AtomOf("text/plain") && Send(place, target, text.Data());
}

// Format 32 means an array of longs to Xlib, whatever their size in memory, and Atom is such a
// long.
void SelectionSender::WriteAtoms(const Place& place, Atom type, const std::vector<Atom>& atoms) const
{
    XChangeProperty(display, place.window, place.property, type, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(atoms.data()), static_cast<int>(atoms.size()));
}

// A program that has ended while it was taking pieces may be followed by one whose window has the same number.
bool SelectionSender::Send(const Place& place, Atom type, const std::string& data)
{
    // An older transfer to the same property would otherwise answer the receiver's deletions with
    // its own pieces.
    std::erase_if(transfers, [&](const Transfer& transfer) {
        return transfer.window == place.window && transfer.property == place.property;
    });
    if (data.size() <= kLargestPiece) {
        XChangeProperty(display, place.window, place.property, type, 8, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(data.data()), static_cast<int>(data.size()));
        return true;
    }
    // Selected before INCR is written: the receiver may delete that at once, and a deletion that
    // went unnoticed would stall the transfer. StructureNotifyMask brings the DestroyNotify that
    // clears up after a closed window.
    XSelectInput(display, place.window, PropertyChangeMask | StructureNotifyMask);
    transfers.push_back({place.window, place.property, type, data});
    WriteAtoms(place, AtomOf("INCR"), {data.size()});
    return true;
}

void SelectionSender::Take(const XEvent& event)
{
    if (event.type == DestroyNotify)
        std::erase_if(transfers,
                      [&](const Transfer& transfer) { return transfer.window == event.xdestroywindow.window; });
    if (event.type != PropertyNotify || event.xproperty.state != PropertyDelete)
        return;
    const auto taken = std::ranges::find_if(transfers, [&](const Transfer& transfer) {
        return transfer.window == event.xproperty.window && transfer.property == event.xproperty.atom;
    });
    if (taken == transfers.end())
        return;
    // Found out before sending, which moves `sent` on. For 600 KB the pieces are 256, 256, 88 and
    // 0 KB; only the empty one finds everything sent already, and the transfer ends with it.
    const bool isLast = taken->sent == taken->data.size(); // an empty piece says so
    SendNextPiece(*taken);
    if (isLast)
        transfers.erase(taken);
}

void SelectionSender::SendNextPiece(Transfer& transfer) const
{
    // Comes to 0 once all is sent, which writes the empty piece that ends the transfer.
    const size_t size = std::min(kLargestPiece, transfer.data.size() - transfer.sent);
    XChangeProperty(display, transfer.window, transfer.property, transfer.type, 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(transfer.data.data()) + transfer.sent,
                    static_cast<int>(size));
    transfer.sent += size;
}
