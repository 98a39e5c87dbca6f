#pragma once

class Art;
class ArtList;
class PaintAttributeTable;
class PsOutput;

// Between art as objects show it and art as documents store it. These run inside a FailureTrap.

bool HasPatterns(const PaintAttributeTable& attributes);
bool UsesPatterns(const Art& art, const PaintAttributeTable& attributes);

// Documents know no patterns: what is painted with one is written as the tiles that show. The list, which may be
// null, stays as it is; the table may grow.
void WriteStoredArt(PsOutput& output, const ArtList* art, PaintAttributeTable& attributes);
