/*
 * Builds the meshes, matrices and cameras for the mesh tests, either by cloning a surface of a
 * finished object or by laying out control points from a formula in u and v.
 */
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"

#include "App/Scene/Objects/GObject.h"

MeshPointer MeshOf(GObject* object, const Matrix4& place)
{
    const std::unique_ptr<GObject> owned(object);
    const PatMesh* largest = nullptr;
    for (const Surface3D* surface : object->surfaces)
        if (const auto* mesh = dynamic_cast<const PatMesh*>(surface);
            mesh && (!largest || mesh->patchCount > largest->patchCount))
            largest = mesh;
    // The object must have a PatMesh among its surfaces. The copy gives up its owner because the
    // object is deleted on return, and takes over the object's matrix while that can still be
    // read.
    MeshPointer copy(largest->CloneGeometry());
    copy->owner = nullptr;
    copy->TransformPoints(object->GetMatrix() * place);
    return copy;
}

MeshPointer NewSheet(int32_t columns, int32_t rows, const std::function<Vector3(float u, float v)>& shape)
{
    auto mesh = std::make_unique<PatMesh>();
    mesh->CreatePatches(columns, rows, false, false, 0);
    // Rows of control points go with u and columns with v. The surface meets the formula at patch
    // corners, but in between only if the formula is linear there.
    for (BezierPatch* patch : mesh->Patches())
        for (int row = 0; row < BezierPatch::kOrder; row++)
            for (int column = 0; column < BezierPatch::kOrder; column++)
                patch->ControlPoint(row, column) =
                    shape(patch->paramOrigin.x + row / 3.0f, patch->paramOrigin.y + column / 3.0f);
    return mesh;
}

MeshPointer NewFlatSheet(int32_t columns, int32_t rows)
{
    return NewSheet(columns, rows, [](float u, float v) { return Vector3(100 * u, 100 * v, 1000); });
}

Matrix4 InView(float yaw, float pitch, float distance)
{
    Matrix4 matrix;
    matrix.RotateY(yaw);
    matrix.RotateX(pitch);
    matrix.Translate(0, 0, distance);
    return matrix;
}

Camera CameraWithLens(float lens)
{
    Camera camera;
    camera.SetLens(lens);
    // Both sizes are the same, so that without perspective a unit of the scene is one of the page.
    camera.SetViewportSize(1000, 1000);
    camera.SetViewSize(1000);
    return camera;
}
