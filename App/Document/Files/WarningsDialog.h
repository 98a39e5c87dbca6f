#pragma once

// Shows the warnings that the last reading has collected, if there are any, and clears them.
void ReportReadingWarnings();
