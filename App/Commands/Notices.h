#pragma once

#include "App/Commands/NamedCommand.h"

// Commands that do nothing: they tell a window, and whoever follows it, of something that has happened.

// A tool has changed the selection itself.
class SelectCommand : public Command {};

// The selection has gone to the clipboard.
class CopyCommand : public NamedCommand {
public:
    CopyCommand() : NamedCommand(kUndoCopy, kCmdCopied) {}
};

// The view was scrolled or zoomed, or shows something else.
class ViewChangeNotice : public NamedCommand {
public:
    ViewChangeNotice() : NamedCommand(kUndoViewChange, kCmdRedrawView) {}
};

// What is still in view has moved there on the screen, and the rest waits to be painted.
class ScrollNotice : public ViewChangeNotice {
public:
    ScrollNotice() { SetFlags(kCmdScrolled); }
};

// Everything is to be drawn and rendered again.
class DocumentChangeNotice : public NamedCommand {
public:
    DocumentChangeNotice() : NamedCommand(kUndoDocumentChange, kCmdRedrawView | kCmdObjectsChanged) {}
};

// The document has to be saved.
class DocumentMarkCommand : public NamedCommand {
public:
    DocumentMarkCommand() : NamedCommand(kUndoUnnamed, kCmdDocumentChanged) {}
};
