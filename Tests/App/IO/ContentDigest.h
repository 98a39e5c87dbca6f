#pragma once

#include "Tests/App/IO/FileFixtures.h"

#include <vector>

// What a file is meant to keep of its content, taken from the objects themselves: words, and numbers that may differ
// by the digits that are written.
class ContentDigest {
public:
    ContentDigest(const Drawing2D& drawing, WriteMode mode);
    ContentDigest(const Document3D& document, int32_t version);

    std::string FirstDifference(const ContentDigest& other) const; // empty without one

private:
    struct Entry {
        std::string word;
        double number = 0;
    };

    void Add(const std::string& word, double number = 0) { entries.push_back({word, number}); }
    void Add(const std::string& word, const Point2D& point);
    void Add(const std::string& word, const Vector3& point);
    void Add(const std::string& word, const Matrix4& matrix);
    void AddName(const char* name, bool isOfDocument);
    void AddColor(const ColorValue& color, bool isOfDocument);
    void AddStrokeStyle(const PaintAttribute& paint);
    void AddAttribute(const PaintAttribute& paint);

    void AddArt(const ArtList* list);
    void AddArt(const Art& art);
    void AddPaint(const Art& art);
    void AddContour(const Path2D& contour);
    void AddText(const class ArtText& text);
    void AddPicture(const RasterArt& picture);

    void AddCamera(const Camera& camera);
    void AddObject(const Object3D& object);
    void AddExtension(const ObjectExtension& extension);
    void AddSurface(const Surface3D& surface);
    void AddOutline(const class Path3D& outline);

    const PaintAttributeTable& attributes;
    const WriteMode mode;
    const int32_t version = 0;
    std::vector<Entry> entries;
};
