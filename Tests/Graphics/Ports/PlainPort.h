/*
 * Stands in for a real port and records what arrives at the virtual calls, so tests can see what
 * the base class makes of its arguments. Graphics states are real and kept on a stack, while
 * images, text, group bounds and modal updates are only noted. The modal calls leave one letter
 * each in `calls`, which thus shows their order.
 */
#pragma once

#include "Graphics/Ports/PVXGState.h"
#include "Graphics/Ports/PVXPort.h"

#include <string>
#include <utility>
#include <vector>

// A port with graphics states and nothing to draw on. It keeps what the calls of the base class come down to.
class PlainPort final : public PVXPort {
public:
    // The record keeps the caller's pointers, but the decode values are copied beside it and can
    // be read after the call.
    struct Image {
        PVXImageRecord record;
        std::vector<Fixed> decode;
        std::vector<Fixed> alphaDecode;
        uint32_t flags;
        bool isClip;
    };

    explicit PlainPort(const PVXMemRecord& memory, uint32_t type = kPVXPostScriptPort,
                       PVXDeleteNotifyProc deleteNotify = nullptr)
        : PVXPort(memory, type, deleteNotify)
    {
        // The bottom state is there from the start, so CurrentGState has one to return as long as
        // each GRestore follows a GSave of its own.
        states.push_back(new PVXGState(*this, kIdentityFixedMatrix));
    }
    ~PlainPort()
    {
        while (!states.empty())
            Pop();
    }
    void Destroy(bool freeBlock) override { DestroyAs(this, freeBlock); }

    PVXGState* CurrentGState() override { return states.back(); }
    void GSave() override { states.push_back(new PVXGState(*states.back())); }
    void GRestore() override { Pop(); }

    // Asking clears the error, so a second call answers false.
    bool GetError() override { return std::exchange(error, false); }
    void SetError() override { error = true; }

    void ImageAlpha(const PVXImageRecord* image, const void*, uint32_t flags) override { Keep(*image, flags, false); }
    void ClipAlphaImage(const PVXImageRecord* image, const void*, uint32_t flags) override
    {
        Keep(*image, flags, true);
    }
    void Show(const PVXShowRecord* records, uint32_t) override
    {
        // Follows the whole chain of records, and copies the extras of each, since a copied record
        // only points to them.
        for (; records; records = records->next) {
            shown.push_back(*records);
            shownExtras.emplace_back(records->extras, records->extras + records->extraCount);
        }
    }
    void StartTransparencyGroup(const PVXRect* bounds) override { group = *bounds; }

    void BeginModalUpdate() override { calls += 'b'; }
    void EndModalUpdate() override { calls += 'e'; }
    void ModalUpdateNotify() override { calls += 'n'; }
    bool ModalUpdateRevalidate() override
    {
        calls += 'r';
        return false;
    }

    std::vector<Image> images;
    std::vector<PVXShowRecord> shown;
    std::vector<std::vector<Fixed>> shownExtras;
    PVXRect group = {};
    std::string calls;

private:
    void Pop()
    {
        // The stack holds plain pointers, so the state is deleted before its entry goes.
        delete states.back();
        states.pop_back();
    }

    void Keep(const PVXImageRecord& image, uint32_t flags, bool isClip)
    {
        constexpr int kDecodeValues[] = {2, 6, 8, 6};
        // The low two bits of the colour space choose the number of values, and alpha adds a pair:
        // 1 with alpha gives 6 + 2 = 8.
        int values = kDecodeValues[image.colorSpace & 3] + (image.colorSpace & kPVXHasAlpha ? 2 : 0);
        Image& kept = images.emplace_back(Image{image, {}, {}, flags, isClip});
        if (image.decode)
            kept.decode.assign(image.decode, image.decode + values);
        if (image.alphaDecode)
            kept.alphaDecode.assign(image.alphaDecode, image.alphaDecode + 2);
    }

    std::vector<PVXGState*> states;
    bool error = false;
};
