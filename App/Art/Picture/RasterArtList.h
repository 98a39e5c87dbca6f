#pragma once

class Art;

// The art of the running operation that holds something outside its memory: pictures share pixels with
// others, texts are known to their window and the font library. When the operation fails they are deleted
// one by one, before its memory goes.
void EnterRasterArtList(Art& art); // only while an operation runs
void LeaveRasterArtList(const Art& art);

void ReleaseRasterArtList(); // deletes the objects
void ForgetRasterArtList();  // leaves them to their owners
