#pragma once

// Writes all that the one open file holds over the other, which is on the disk then. 0 or the system's error.
int CopyContent(int from, int to);
