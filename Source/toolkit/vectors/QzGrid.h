#pragma once
// A grid of rectangular cells on the ground, rotated about the vertical axis.
//
//     QzGrid grid(corner, 90, {FixedPointNumber(2), FixedPointNumber(2)});
//     Vector3<FixedPointNumber> middle = grid.CellToWorld(3, 0);
//     Vector2<int32_t> cell = grid.WorldToCell(middle);       // (3, 0)
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"

namespace Qz::Core::Math {

class QzGrid {
public:
    // `corner` is the corner of the grid at which cell (0, 0) begins. `rotation` is in degrees.
    QzGrid(const Vector3<FixedPointNumber>& corner, float rotation, const Vector2<FixedPointNumber>& cellSize)
        : _corner(corner), _rotation(rotation), _cellSize(cellSize) {}

    Vector3<FixedPointNumber> CellToWorld(int32_t x, int32_t y) const; // returns the centre of the cell
    Vector3<FixedPointNumber> CellToWorld(const Vector2<int32_t>& cell) const { return CellToWorld(cell.x, cell.y); }
    Vector2<int32_t> WorldToCell(const Vector3<FixedPointNumber>& point) const;

    Vector3<FixedPointNumber> GetXAxis() const;
    Vector3<FixedPointNumber> GetYAxis() const;
    const Vector2<FixedPointNumber>& GetCellSize() const { return _cellSize; }

private:
    Vector3<FixedPointNumber> _corner;
    float _rotation;
    Vector2<FixedPointNumber> _cellSize;
};

} // namespace Qz::Core::Math
