#pragma once

class RasterArt;

// The pictures that received pixels during the running operation. They share pixels with others, so when
// the operation fails they are deleted one by one, before its memory goes.
void EnterRasterArtList(RasterArt& art); // only while an operation runs
void LeaveRasterArtList(const RasterArt& art);

void ReleaseRasterArtList(); // deletes the pictures
void ForgetRasterArtList();  // leaves them to their owners
