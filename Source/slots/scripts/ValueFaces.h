#pragma once
// The faces (see Members.h) through which scripts use plain values, and the scripts' globals `Guid` and `Object`.
// Faces.cpp lists the types that have these faces.
//
//     (Vector3(3, 4, 0) - Vector3.zero).magnitude              -- 5
//     Color.Lerp(Color.white, Color(1, 0, 0, 1), 0.5)
#include "slots/Names.h"

namespace ZodaDerira2 {

#define QZ_FACE(NAME)                                                                                                  \
    struct NAME {                                                                                                      \
        static void Describe(DescriptionOf<NAME>& type);                                                               \
    };
QZ_FACE(Vector2Face)
QZ_FACE(Vector3Face)
QZ_FACE(ColorFace)
QZ_FACE(RectFace)
QZ_FACE(MatrixFace)
QZ_FACE(CurveFace)
QZ_FACE(GuidFace)   // `Guid.Empty` is 0, because no claim has the id 0
QZ_FACE(ObjectFace) // the scripts' global `Object`: `Object.Destroy(coin)`

} // namespace ZodaDerira2
