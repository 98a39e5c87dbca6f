/*
 * Writes the camera and its named views as two records and reads them back. Camera::WriteNative
 * writes both, the second only for versions that know named views, while ReadNative and ReadViews
 * each read the content of one. Values that make no usable view are replaced by those of a newly
 * made Camera, but they are still read, so the position in the file stays right. Both readers end
 * with Update, after the new values are in place.
 */
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"

// The standard view that the oldest documents lack, and the one that stands in for it there.
constexpr int32_t kIsometricView = 12;
constexpr int32_t kOffAxisFrontView = 6;

static void WriteViews(OStrm3D& stream, float roll, const NamedViewList& views)
{
    stream.BeginRecord(kTagCamera2);
    stream.WriteFloat(roll);
    stream.WriteInt(views.Count());
    for (const NamedView* view : views) {
        // The order is A, C, B, D, and ReadViews sets them in that same order.
        for (const float value : {view->GetA(), view->GetC(), view->GetB(), view->GetD()})
            stream.WriteFloat(value);
        char name[NamedView::kNameSize];
        view->GetName(name);
        stream.WriteObjectRef(name);
    }
    stream.EndRecord(kTagCamera2);
}

void Camera::WriteNative(OStrm3D& stream) const
{
    const int32_t version = stream.Version();
    stream.BeginRecord(kTagCamera);
    stream.WritePoint3(eye);
    stream.WritePoint3(target);
    stream.WriteVector3(up);
    for (const float value : {viewSize, lensAngle, near, far, viewportWidth, viewportHeight})
        stream.WriteFloat(value);
    stream.WriteInt(perspective);

    // Versions without view angles get a code instead. One that does not know code 12 gets 6 in
    // its place.
    const int32_t viewCode = ClassifyViewAngles(viewAngles);
    if (version >= kSinceViewAngles)
        stream.WritePoint2({viewAngles.horizontal, viewAngles.vertical});
    else
        stream.WriteInt(viewCode == kIsometricView && version < kSinceIsometricView ? kOffAxisFrontView : viewCode);
    // Versions without a custom lens have an integer at this place, which ReadNative reads and
    // drops.
    if (version >= kSinceCustomLens)
        stream.WriteFloat(customLens);
    else
        stream.WriteInt(1);
    // The matrix is only a place in the record: an identity is written, and the reader ignores
    // what it finds.
    stream.WriteMatrix4(Matrix4());
    stream.EndRecord(kTagCamera);

    if (version >= kSinceNamedViews)
        WriteViews(stream, roll, views);
}

// --- Reading. What no camera can see with is left as a new camera has it.

static bool IsLensAngle(float angle)
{
    return angle > 0 && angle < 180;
}

static float PositiveOr(float value, float otherwise)
{
    // A value that is not a number fails the comparison as well and is replaced.
    return value > 0 ? value : otherwise;
}

static void ReadPlace(NativeReader& reader, Camera& camera, const Camera& standard)
{
    const Vector3 eye = reader.ReadPoint3();
    const Vector3 target = reader.ReadPoint3();
    const Vector3 up = reader.ReadVector3();
    // An eye on its own target gives no direction, so eye, target and up are then replaced
    // together; a zero up vector alone is replaced by itself.
    const bool looksSomewhere = eye != target;
    camera.SetEye(looksSomewhere ? eye : standard.GetEye());
    camera.SetTarget(looksSomewhere ? target : standard.GetTarget());
    camera.SetUp(looksSomewhere && up != Vector3() ? up : standard.GetUp());
}

static void ReadFieldOfView(NativeReader& reader, Camera& camera, const Camera& standard)
{
    camera.SetViewSize(PositiveOr(reader.ReadFloat(), standard.GetViewSize()));
    const float lens = reader.ReadFloat();
    camera.SetLensAngle(IsLensAngle(lens) ? lens : standard.GetLensAngle());
    const float near = reader.ReadFloat();
    const float far = reader.ReadFloat();
    // The two distances are judged as a pair: near 10 with far 5 gives up both, as mixing one with
    // a standard value could again put them in the wrong order.
    const bool hasDepth = near > 0 && near < far;
    camera.SetNearDistance(hasDepth ? near : standard.GetNearDistance());
    camera.SetFar(hasDepth ? far : standard.GetFar());
    const Point2D viewport = reader.ReadPoint2();
    camera.SetViewportSize(PositiveOr(viewport.x, standard.GetViewportWidth()),
                           PositiveOr(viewport.y, standard.GetViewportHeight()));
    camera.SetPerspective(reader.ReadInt() != 0);
}

void Camera::ReadNative(NativeReader& reader)
{
    userInterface->SpinBusyCursor();
    const Camera standard;
    ReadPlace(reader, *this, standard);
    ReadFieldOfView(reader, *this, standard);
    if (reader.version >= kSinceViewAngles)
        viewAngles = {reader.ReadFloat(), reader.ReadFloat()};
    else if (reader.version >= kSinceViewCode)
        viewAngles = GetStandardViewAngles(reader.ReadInt());
    if (reader.version >= kSinceCustomLens) {
        const float lens = reader.ReadFloat();
        customLens = IsLensAngle(lens) ? lens : standard.customLens;
    } else if (reader.version >= kSinceViewCode)
        reader.ReadInt();
    reader.ReadMatrix4();
    Update();
}

void Camera::ReadViews(NativeReader& reader)
{
    SetRoll(reader.ReadFloat());
    views.DeleteAll();
    reader.input.Repeat(reader.ReadInt(), [&](int32_t) {
        NamedView view;
        // The number is read inside the condition and so consumed even when it is refused; the
        // view then keeps the value it was made with. 0 and -1 are let through although they are
        // no angles.
        if (const float lens = reader.ReadFloat(); IsLensAngle(lens) || lens == 0 || lens == -1) // see SetLens
            view.SetA(lens);
        view.SetC(reader.ReadFloat());
        view.SetB(reader.ReadFloat());
        view.SetD(reader.ReadFloat());
        view.SetName(reader.ReadString().c_str());
        // The view ends with this round, so the list is given a copy of its own.
        views.Append(view.Clone());
    });
    Update();
}
