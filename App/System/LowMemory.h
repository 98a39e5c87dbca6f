#pragma once

// What the heap keeps for later goes back to the system: for when much has been freed at once.
void ReturnFreeMemory();
