#!/usr/bin/env python3
"""Prints the outline of a gear as the `d` of an SVG path: gear_path.py TEETH TIP ROOT [X Y]

TIP and ROOT are the radii at the ends of the teeth and between them, X Y the centre. Gears of the same tooth size
have the same TIP - ROOT and a TIP that grows with the number of teeth.
"""
import math
import sys

# Half the width of a tooth, as a part of the way from tooth to tooth.
WIDTH_AT_ROOT = 0.32
WIDTH_AT_TIP = 0.2


def gear_path(teeth, tip, root, x=0, y=0):
    def point(radius, turn):
        angle = 2 * math.pi * turn / teeth - math.pi / 2
        return f"{x + radius * math.cos(angle):.1f} {y + radius * math.sin(angle):.1f}"

    parts = [f"M{point(root, -WIDTH_AT_ROOT)}"]
    for tooth in range(teeth):
        parts.append(f"L{point(tip, tooth - WIDTH_AT_TIP)}")
        parts.append(f"A{tip:g} {tip:g} 0 0 1 {point(tip, tooth + WIDTH_AT_TIP)}")
        parts.append(f"L{point(root, tooth + WIDTH_AT_ROOT)}")
        if tooth < teeth - 1:
            parts.append(f"A{root:g} {root:g} 0 0 1 {point(root, tooth + 1 - WIDTH_AT_ROOT)}")
    return " ".join(parts) + "Z"


if __name__ == "__main__":
    if len(sys.argv) not in (4, 6):
        sys.exit(__doc__)
    print(gear_path(int(sys.argv[1]), *map(float, sys.argv[2:])))
