#pragma once

#include "Platform/Shell/CommonDialogs.h"
#include "Platform/Shell/Files/Folder.h"
#include "Platform/Shell/ShellDialog.h"

// The window in which a file is chosen, to be opened or saved.
class FileDialog : public ShellDialog {
public:
    FileDialog(FileDialogRecord& record, bool saves);

    bool Ask();

    std::string path;         // what was chosen, the program's
    uint32_t filterIndex = 0; // from 1

private:
    void Begin() override;
    bool Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;
    bool TakeCommand(int32_t item, uint32_t code);

    // The program's own controls, below the usual ones.
    void MakeOwnControls();
    void Layout();
    void KeepSize(PixelRect& frame) const;

    const FileType* ChosenType() const;
    void FillTypes();
    void TypeChanged();
    void ExchangeExtension();
    void ChooseTypeOf(const std::string& name);

    bool GoTo(const std::string& where); // false, with a message, when the folder cannot be read
    void FillFolder();
    void FillAncestors();
    void MakeFolder();

    const FolderEntry* Selected() const;
    void SelectionChanged();
    void Accept();
    std::string ChosenPath() const;
    std::string WithoutLeftover(const std::string& typed) const;
    std::string Completed(const std::string& typed) const;
    bool MayTake(const std::string& chosen);
    bool MayReplace(const std::string& chosen);
    void TypeName();
    void ProposeName();
    void Complain(const std::string& text);

    void DrawItem(const DRAWITEMSTRUCT& item) const;
    void DrawEntry(const DRAWITEMSTRUCT& item) const;
    void DrawPlace(const DRAWITEMSTRUCT& item) const;
    void DrawHeading(const DRAWITEMSTRUCT& item) const;

    FileDialogRecord& record;
    const bool saves;
    const std::vector<FileType> types;
    std::string proposed; // the name at the start

    std::string folder;
    std::vector<std::string> ancestors; // of the folder, from the root to itself
    std::vector<FolderEntry> entries;
    std::vector<UserPlace> places;

    WindowHandle ownChild = nullptr; // holds the program's controls with OFN_EXPLORER
    std::vector<std::pair<WindowHandle, PixelRect>> ownControls;
    PixelSize ownSize;
};
