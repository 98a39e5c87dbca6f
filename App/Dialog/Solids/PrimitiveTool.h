#pragma once

#include <cstdint>

class Command;
class DocumentWindow;
struct IntPoint;

// The tools of box, sphere, cone and cylinder, by their ToolNumber. Points are in the document's content coordinates.
namespace PrimitiveTool {

// Follows a press of the mouse. A drag gives the command that builds what was dragged out, which is the caller's; a
// click goes on as AskForSize does, and gives none.
Command* Create(int32_t tool, DocumentWindow& document, const IntPoint& press);

// Runs the dialog for a new one around that point.
void AskForSize(int32_t tool, DocumentWindow& document, const IntPoint& centre);

} // namespace PrimitiveTool
