#pragma once

#include "Graphics/Ports/PVXPort.h"

// Where text stands, and text as a path. The state, and the port's, is the current one.

constexpr uint32_t kFillAndKeepEnd = kPVXShowFill | kPVXShowKeepEnd;

// Before the first record: false when there is no place to start from.
bool StartOfTextOnDevice(const PVXGState& state, const PVXShowRecord& first, PVXPoint& position);
bool StartOfTextInUserSpace(const PVXGState& state, const PVXShowRecord& first, PVXPoint& position);
// From the end of the record before to the start of this one. The matrix leads to the position's space.
void MoveToOrigin(const PVXShowRecord& record, const PVXMatrix& matrix, PVXPoint& position);

// Replaces the path by the text, and tells where that ends in user space. False when there is no place to start from.
bool TextToPath(PVXPort& port, const PVXShowRecord* records, PVXPoint& end);
// Fills, strokes and clips with the path as the flags of PVXShow say, and ends it.
void PaintTextPath(PVXPort& port, uint32_t flags);
// Both.
void ShowAsOutlines(PVXPort& port, const PVXShowRecord* records, uint32_t flags);
