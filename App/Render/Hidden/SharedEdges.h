#pragma once

class FaceRecord;

// Whether a stroked side of the first face and a side of the second run along each other on the page.
bool ShareEdge(const FaceRecord& stroked, const FaceRecord& other);
