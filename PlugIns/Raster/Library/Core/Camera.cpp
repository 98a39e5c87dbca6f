/*
 * Picks the camera's view matrix: its own if flagged, else one built from eye, direction and up,
 * optionally preceded by an extra matrix.
 */
#include "PlugIns/Raster/Library/Core/Camera.h"

NiStatus NiCameraViewMatrix(const NiCamera& camera, NiMatrix& out)
{
    if (camera.flags & CAMERA_HAS_MATRIX) {
        out = camera.matrix;
        return NI_OK;
    }
    const NiStatus status = NiMatLookAt(out, camera.eye, camera.Direction(), camera.up);
    if (!status && (camera.flags & CAMERA_EXTRA_MATRIX))
        out = NiMatMultiply(camera.matrix, out);
    return status;
}
