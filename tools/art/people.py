#!/usr/bin/python3
"""Draws the fighters into res/armature/: people.py [ID ...]. A new figure is a line in FIGURES."""
import sys
from rig import *
from puppet import *
import moves

POINTS = [('chibang_duiwei', 'torso', -6, 38, 'legF'), ('wuqi_effect', 'weapon', 0, 40, None), ('wuqi2_effect', 'weapon', 0, 40, None), ('chest', 'torso', 0, 28, None)]


def fighter(career, g, dye=None):
    return lambda id: Rig(hero(career, g, dye)).exported(id, {**moves.common(career), **moves.combo(career)}, POINTS)


FIGURES = {
    1: fighter('spear', 'm'), 2: fighter('spear', 'f'), 3: fighter('sword', 'm'), 4: fighter('sword', 'f'), 5: fighter('fan', 'm'), 6: fighter('fan', 'f'),
}

if __name__ == '__main__':
    for id in map(int, sys.argv[1:] or FIGURES):
        FIGURES[id](id)
