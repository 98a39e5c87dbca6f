/*
 * Calls the suites that show a scene to plug-ins: groups, solids, surfaces, patch meshes, paint
 * entries and memory. The tests build a small scene in C++, hand its objects over as the faces
 * that ToFace makes, and compare the suites' answers with what the scene holds. What a suite
 * builds stays with the caller until it is added to a parent or disposed of.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Framework/FrameworkFixture.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

using ObjectSuite = FrameworkFixture;

const ZVBaseObjectSuite& objects = kZVBaseObject;

// Visitor that writes down the order of a walk; an object without a name gives a dash. Answering
// kZVVisitParts sends the walk on into the children.
int32_t AddName(ZVObject* object, void* names)
{
    const char* const name = objects.any->GetName(object);
    *static_cast<std::string*>(names) += name ? name : "-";
    return kZVVisitParts;
}

TEST_F(ObjectSuite, NullAndObjectsOfAnotherTypeGetTheStatedAnswers)
{
    const auto scene = NewScene({NewCube("a")});
    ZVAttrDictEntry* entry = nullptr;
    // The surface is a real object but neither a group nor a solid, so the suites must check the
    // type as well as the pointer. The null needs its cast, or the list would mix two types.
    for (ZVObject* const stranger :
         {static_cast<ZVObject*>(nullptr), ToFace(static_cast<GObject*>(scene->children[0])->surfaces[0])}) {
        EXPECT_EQ(objects.group->GroupCountChildren(stranger), -1);
        // The visitor would write through the null it is given here, so the refusal must come
        // before its first call.
        EXPECT_EQ(objects.group->GroupVisit(stranger, AddName, nullptr, 0, 0, 0), 1);
        EXPECT_EQ(objects.region->RegionCountContours(stranger), 1);
        EXPECT_EQ(objects.gObject->GObjectForEachSurface(stranger, AddName, nullptr, 0), 2);
        EXPECT_EQ(objects.artGroup->ArtTraverse(stranger, AddName, nullptr, 0), 1);
        EXPECT_EQ(objects.artObject->ArtObjectGetAttribute(stranger, 1, &entry), 1);
        EXPECT_EQ(objects.patchMesh->PatchMeshGetWord21(stranger), 0);
    }
    EXPECT_EQ(kZVLnmColor.GetKind(nullptr), kZVNoColor);
    EXPECT_EQ(kZVAttrDictEntry.GetShader(nullptr), kZVFlatShader);
    EXPECT_EQ(kZVAttrDictEntry.GetLineCap(nullptr), 1);
    EXPECT_EQ(kZVCommand.GetCommandID(nullptr), 0);
    EXPECT_EQ(kZVSelection.ForEach(nullptr, nullptr, nullptr), 1);
    EXPECT_EQ(kZVPixelWorld.DrawTo(nullptr, nullptr, 0, nullptr, nullptr), 1);
    EXPECT_EQ(kZVCamera.GetDocumentCamera(), nullptr);
}

TEST_F(ObjectSuite, WalksASceneDownToItsVertices)
{
    const auto scene = NewScene({NewCube("a", {5, 0, 0}, 10), NewGroup3D("g", {NewCube("b"), NewCube("c")})});
    FlagNamed(*scene, "b", kObjectHidden);
    std::string names;
    // The nameless scene, a, g and c are visited, parents before children; the hidden b is passed
    // over.
    objects.group->GroupVisit(ToFace(scene.get()), AddName, &names, 0, 1, 0);
    EXPECT_EQ(names, "-agc");

    ZVObject* const cube = ToFace(scene->children[0]);
    objects.any->SetNamedData(cube, "ptr", reinterpret_cast<uintptr_t>(&names));
    EXPECT_EQ(objects.any->GetNamedData(cube, "ptr"), reinterpret_cast<uintptr_t>(&names));
    ZVBox3D box;
    objects.object3D->Object3DGetBounds(cube, &box);
    // The cube is 10 wide around x = 5, hence 5 + 5.
    EXPECT_EQ(box.max.x, 10);

    ASSERT_EQ(objects.gObject->GObjectCountSurfaces(cube), 6);
    EXPECT_EQ(objects.gObject->GObjectGetSurface(cube, 6), nullptr);
    ZVObject* const face = objects.gObject->GObjectGetSurface(cube, 1);
    EXPECT_EQ(objects.any->GetTypeGroup(face), kZVSurface);
    EXPECT_EQ(objects.surface->SurfaceGetParent(face), cube);
    ZVPoint3D vertex;
    objects.polygon->PolygonGetVertex(face, 3, &vertex);
    EXPECT_EQ(vertex.z, 5);
    ZVAttrDictEntry* entry = nullptr;
    ASSERT_EQ(objects.surface->SurfaceGetAttributes(face, &entry), 0);
    EXPECT_TRUE(kZVAttrDictEntry.IsFilled(entry));
}

TEST_F(ObjectSuite, WhatItBuildsIsNamedButLeftToTheCallerToAdd)
{
    const auto scene = NewScene();
    ZVObject* const root = ToFace(scene.get());
    const ZVPoint3D center, size = {20, 20, 20};
    for (int i = 0; i < 2; ++i) {
        ZVObject* const sphere = objects.gObject->GObjectBuildSphere(root, &center, &size, 0);
        // Still i after building: the sphere counts as a child once GroupAddChild has run, and not
        // before.
        EXPECT_EQ(objects.group->GroupCountChildren(root), i);
        EXPECT_EQ(objects.group->GroupAddChild(root, sphere), 0);
    }
    EXPECT_STRNE(scene->children[0]->GetName(), scene->children[1]->GetName());
}

TEST_F(ObjectSuite, AMeshComesBackFromItsRecord)
{
    const auto scene = NewScene();
    ZVObject* const root = ToFace(scene.get());
    const ZVPoint3D center, size = {20, 30, 20};
    ZVObject* const sphere = objects.gObject->GObjectBuildSphere(root, &center, &size, 0);
    objects.group->GroupAddChild(root, sphere);
    ZVObject* const mesh = objects.gObject->GObjectGetSurface(sphere, 0);
    // Starts out empty and moveable, so that PatchMeshCall can let it grow to the size of the
    // record.
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, 0);
    ASSERT_EQ(objects.patchMesh->PatchMeshCall(mesh, block), 1);

    ZVAttrDict* const dictionary = ToFace(scene->attributeTable.get());
    ZVObject* const region = objects.region->RegionNew(sphere);
    EXPECT_EQ(objects.region->RegionReadFromGlobal(region, block, dictionary), 0);
    ZVObject* const copy = objects.patchMesh->PatchMeshNew(sphere);
    ASSERT_EQ(objects.patchMesh->PatchMeshCall2(copy, block, dictionary), 1);
    EXPECT_EQ(objects.patchMesh->PatchMeshGetWord21(copy), objects.patchMesh->PatchMeshGetWord21(mesh));

    ZVPatch *original = nullptr, *patch = nullptr;
    ZVPoint3D expected, point;
    objects.patchMesh->PatchMeshGetPatchAt(mesh, objects.patchMesh->PatchMeshGetWord19(mesh) - 1, &original);
    // The indices 99 and -1 are no plain position in the mesh, and are expected to lead to a patch
    // with the same control point as the original's last one.
    objects.patchMesh->PatchMeshGetPatch(copy, 99, -1, &patch);
    kZVPatch.GetControlPoint(original, 1, 2, &expected);
    kZVPatch.GetControlPoint(patch, 1, 2, &point);
    EXPECT_NEAR(point.x, expected.x, 0.001);
    // Two points that nobody filled in could also agree, so zero is ruled out.
    EXPECT_NE(point.x, 0);
    // Neither the region nor the copy was added to a parent, so both are disposed of here, while
    // the sphere stays with the root.
    objects.region->RegionDispose(region);
    objects.polygon->PolygonDispose(copy);
    GlobalFree(block);
}

TEST_F(ObjectSuite, AnEqualEntryIsNotAddedTwice)
{
    const auto scene = NewScene();
    for (const bool isNew : {true, false}) {
        ZVAttrDictEntry* entry = kZVAttrDictEntry.NewEntry();
        kZVLnmColor.SetRGB(kZVAttrDictEntry.GetFillColor(entry), 1, 0, 0);
        // The answer is 1 in both rounds. Whether the entry was taken shows in the pointer, which
        // becomes null in the second round because an equal entry is already there; a caller must
        // look at it again before using it.
        EXPECT_EQ(kZVAttrDict.AddEntry(ToFace(scene->attributeTable.get()), &entry), 1);
        EXPECT_EQ(entry != nullptr, isNew);
    }
}

TEST_F(ObjectSuite, ALackOfMemoryIsAnsweredAlsoInsideATrap)
{
    void* kept = nullptr;
    const int failure = FailureTrap::Run([&] {
        kept = kZVMemory.Allocate(37);
        {
            // Allocations fail while this object lives, and the braces end that before the failure
            // below is raised. RasterNew must answer null by itself: a failure raised from it
            // would leave the block early, and Run would not answer kFailUserCancel.
            const AllocationFault fault(0);
            EXPECT_EQ(objects.raster->RasterNew(), nullptr);
        }
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    });
    EXPECT_EQ(failure, kFailUserCancel);
    EXPECT_EQ(kZVMemory.GetSize(kept), 37u); // a plug-in's memory outlives the operation
    kZVMemory.Free(kept);
}

} // namespace
