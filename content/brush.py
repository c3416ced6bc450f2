"""Functions for drawing all generated pictures: palette, outlines and light.

Each function returns a piece of SVG text. Join pieces with +; `svg` adds the gradients that they use. Paths are SVG path
data, and `disc`, `box`, `star` and similar functions create common ones.
"""
import math
import re
import sys
from pathlib import Path

INK = "#2B1650"

# Colour ramps from light to deep. As a fill, a ramp's name means its gradient from top to bottom.
RAMPS = {
    "red": "FF8B63 F9493F BE2144 7C1238",
    "orange": "FFB86A FA7C1C BE4A10 78280F",
    "yellow": "FFF07A FFCB1C EE9410 9A4C0A",
    "green": "BDEB58 62C62F 23893B 145138",
    "teal": "7FF3D0 1FC9AC 0A8A8C 0B5566",
    "ice": "8FE4FF 35B4F7 1770CF 16408F",
    "blue": "8FB0FF 3D66EE 2340B2 152770",
    "violet": "B793FF 7C4FEB 4C28B3 2E1777",
    "pink": "FF9AD2 F54FAA BE2487 77115F",
    "cocoa": "DDA983 A8643E 6E381F 421E10",
    "steel": "C6D3F0 8EA2CF 566B9F 333F72",
    "night": "9489C4 554A8C 332A63 1C153D",
    "gold": "FFF3A0 FFC93A F09A18 9A4C0A",
    "cream": "FFFFFF FFF7E4 F0D7B0 A98450",
    "paper": "FFFDF5 FFF0CF E9CF9D A98450",
    "silver": "FFFFFF D5DEF5 9AA9D2 566B9F",
    "horn": "FFF3CF F3C27A A8603A 6B3320",
    "white": "FFFFFF FFFFFF DDE2F2 AEB6D4",
}
RAMPS = {name: ["#" + colour for colour in colours.split()] for name, colours in RAMPS.items()}

# Gradients that aren't ramps. "glow" and "lamp" are light around objects, "feet" is the shadow under them.
GRADIENTS = {
    "eye": '<radialGradient id="eye" cx=".45" cy=".4" r=".6"><stop stop-color="#FFFCD9"/>'
    '<stop offset=".55" stop-color="#FFE86E"/><stop offset="1" stop-color="#FFB02E"/></radialGradient>',
    "feet": '<radialGradient id="feet"><stop stop-color="#2B1650" stop-opacity=".42"/>'
    '<stop offset=".7" stop-color="#2B1650" stop-opacity=".3"/>'
    '<stop offset="1" stop-color="#2B1650" stop-opacity="0"/></radialGradient>',
    "glow": '<radialGradient id="glow"><stop stop-color="#FFF"/><stop offset=".35" stop-color="#FFF" stop-opacity=".55"/>'
    '<stop offset="1" stop-color="#FFF" stop-opacity="0"/></radialGradient>',
    "lamp": '<radialGradient id="lamp"><stop stop-color="#FFE27A" stop-opacity=".8"/>'
    '<stop offset="1" stop-color="#FFB02E" stop-opacity="0"/></radialGradient>',
}


def mix(a, b, share=0.5):
    """Returns a colour between a and b; `share` 0 is a, 1 is b."""
    pairs = zip(bytes.fromhex(a[1:]), bytes.fromhex(b[1:]))
    return "#%02X%02X%02X" % tuple(round(x + (y - x) * share) for x, y in pairs)


def linear(name, *stops):
    """A gradient from top to bottom; a stop is a colour or (offset, colour)."""
    if not isinstance(stops[0], tuple):
        stops = [(i / max(1, len(stops) - 1), colour) for i, colour in enumerate(stops)]
    inner = "".join(f'<stop offset="{round(offset, 2)}" stop-color="{colour}"/>' for offset, colour in stops)
    return f'<linearGradient id="{name}" x2="0" y2="1">{inner}</linearGradient>'


def gradient(name):
    """The gradient for a fill name: one of GRADIENTS, a ramp, "red-ball" (lit from the upper left) or "red-deep"."""
    if name in GRADIENTS:
        return GRADIENTS[name]
    ramp, _, kind = name.partition("-")
    light, main, dark, deep = RAMPS[ramp]
    if kind == "ball":
        return (
            f'<radialGradient id="{name}" cx=".38" cy=".3" r=".8"><stop stop-color="{light}"/>'
            f'<stop offset=".5" stop-color="{main}"/><stop offset="1" stop-color="{dark}"/></radialGradient>'
        )
    if kind == "deep":
        return linear(name, dark, deep)
    return linear(name, (0, light), (0.5, main), (1, dark))


def paint(fill):
    """Converts a fill for SVG: colours and "none" stay the same, and names become references to their gradients."""
    return fill if fill[0] == "#" or fill in ("none", "currentColor") else f"url(#{fill})"


# --- pieces -----------------------------------------------------------------------------------------------------


def flat(d, fill, opacity=1):
    """A shape without outline."""
    return f'<path d="{d}" fill="{paint(fill)}"' + (f' opacity="{opacity}"' if opacity != 1 else "") + "/>\n"


def stroke(d, width, colour=INK, opacity=1):
    """A round line without outline."""
    if colour in RAMPS and d[-1] not in "Zz":
        d += "l.1 .1"  # a gradient needs some width, even on a vertical line
    return (
        f'<path d="{d}" fill="none" stroke="{paint(colour)}" stroke-width="{width}" stroke-linejoin="round"'
        f' stroke-linecap="round"' + (f' opacity="{opacity}"' if opacity != 1 else "") + "/>\n"
    )


def shape(d, fill, edge=5, ink=INK):
    """A filled shape with its outline around it."""
    return (
        f'<path d="{d}" fill="{paint(fill)}" stroke="{ink}" stroke-width="{2 * edge}" stroke-linejoin="round"'
        f' paint-order="stroke"/>\n'
    )


def line(d, width, fill, edge=5, ink=INK):
    """A thick round line with an outline."""
    return stroke(d, width + 2 * edge, ink) + stroke(d, width, fill)


def moved(piece, x=0, y=0, scale=1, angle=0):
    turn = f" rotate({angle})" if angle else ""
    size = f" scale({scale})" if scale != 1 else ""
    return f'<g transform="translate({x} {y}){turn}{size}">\n{piece}</g>\n'


def turned(piece, angle, x, y):
    return f'<g transform="rotate({round(angle, 2)} {x} {y})">\n{piece}</g>\n'


def around(piece, count, x, y):
    """The piece `count` times in a circle around x, y."""
    return "".join(turned(piece, 360 * i / count, x, y) for i in range(count))


def mirrored(piece, middle):
    """Mirrors the piece at the vertical line x = middle."""
    return f'<g transform="matrix(-1 0 0 1 {2 * middle} 0)">\n{piece}</g>\n'


def both(piece, middle):
    """The piece and its mirror image."""
    return piece + mirrored(piece, middle)


def faded(piece, opacity):
    return f'<g opacity="{opacity}">\n{piece}</g>\n'


def shine(x, y, size=1, opacity=0.95):
    """The highlight of all shiny things: a white dash and a dot."""
    return moved(
        f'<path d="M0 11C.6 5 4.5 1 10 0" fill="none" stroke="#FFF" stroke-width="5" stroke-linecap="round"'
        f' opacity="{opacity}"/><circle cx="18.5" cy="-1" r="2.6" fill="#FFF" opacity="{opacity}"/>\n',
        x,
        y,
        size,
    )


def eye(x, y, r, look=0.15, tall=1):
    """An amber eye with a tall pupil that looks aside by `look` of its radius."""
    return (
        f'<ellipse cx="{x}" cy="{y}" rx="{r + 4}" ry="{r * tall + 4}" fill="{INK}"/>'
        f'<ellipse cx="{x}" cy="{y}" rx="{r}" ry="{r * tall:g}" fill="url(#eye)"/>'
        f'<ellipse cx="{x + r * look:g}" cy="{y + 1}" rx="{r * .42:.3g}" ry="{r * .62 * tall:.3g}" fill="{INK}"/>'
        f'<circle cx="{x - r * .15 + r * look * .6:.4g}" cy="{y - r * .3:.4g}" r="{r * .22:.3g}" fill="#FFF"/>\n'
    )


def feet(x, y, rx, ry=9):
    """The soft shadow at a creature's feet."""
    return f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}" fill="url(#feet)"/>\n'


# --- path data --------------------------------------------------------------------------------------------------


def disc(x, y, r, ry=None):
    ry = r if ry is None else ry
    return f"M{x - r:g} {y:g}a{r:g} {ry:g} 0 1 0 {2 * r:g} 0a{r:g} {ry:g} 0 1 0 {-2 * r:g} 0Z"


def box(x, y, width, height, r=0):
    """A box with round corners."""
    return (
        f"M{x + r:g} {y:g}h{width - 2 * r:g}q{r:g} 0 {r:g} {r:g}v{height - 2 * r:g}q0 {r:g} {-r:g} {r:g}"
        f"h{2 * r - width:g}q{-r:g} 0 {-r:g} {-r:g}v{2 * r - height:g}q0 {-r:g} {r:g} {-r:g}Z"
    )


def poly(*points):
    return "M" + "L".join(f"{x:g} {y:g}" for x, y in points) + "Z"


def star(x, y, r, points=5, inner=0.5, angle=0):
    """A star with its first point up."""
    corners = []
    for i in range(2 * points):
        a = math.radians(180 * i / points + angle)
        length = r * inner if i % 2 else r
        corners.append((round(x + length * math.sin(a), 1), round(y - length * math.cos(a), 1)))
    return poly(*corners)


def sparkle(x, y, r, waist=0.14):
    """A star of four thin points."""
    w = r * waist
    return (
        f"M{x:g} {y - r:g}Q{x + w:g} {y - w:g} {x + r:g} {y:g}Q{x + w:g} {y + w:g} {x:g} {y + r:g}"
        f"Q{x - w:g} {y + w:g} {x - r:g} {y:g}Q{x - w:g} {y - w:g} {x:g} {y - r:g}Z"
    )


# --- files ------------------------------------------------------------------------------------------------------


def svg(width, height, body, definitions=""):
    used = set(re.findall(r"url\(#([\w-]+)\)", body + definitions))
    own = set(re.findall(r'id="([\w-]+)"', body + definitions))
    defs = "".join(gradient(name) + "\n" for name in sorted(used - own)) + definitions
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">\n'
        f"<defs>\n{defs}</defs>\n{body}</svg>\n"
    )


def drawn(file):
    """Returns a hand-drawn picture as a piece for other pictures."""
    text = re.search(r"<defs>.*(?=</svg>)", file.read_text(), re.S).group(0)
    return re.sub(r'(id="|#)([a-z][\w-]*)(?=["\)])', rf"\1{file.stem}-\2", text)


def save(pictures):
    """Writes the pictures (name: SVG text) into the folder given on the command line."""
    if len(sys.argv) != 2:
        sys.exit(f"use: {sys.argv[0]} FOLDER")
    folder = Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name, text in pictures.items():
        (folder / f"{name}.svg").write_text(text)
