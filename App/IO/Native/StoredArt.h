#pragma once

class Art;
class ArtList;
class PaintAttributeTable;
class PsOutput;

// Between art as objects show it and art as documents store it. These run inside a FailureTrap.

// Documents know no patterns.
bool IsStoredAsAreas(Art& art, const PaintAttributeTable& attributes);

// What they don't know is written as the tiles and outlines that show. The list, which may be null, stays as it is;
// the table may grow.
void WriteStoredArt(PsOutput& output, const ArtList* art, PaintAttributeTable& attributes);
