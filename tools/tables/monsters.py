#!/usr/bin/python3
"""Sets the strength of the story's monsters in res/ini/monster.ini: monsters.py [ID ...] changes some or all of them.
Their life and attack depend on the hero who first meets them (res/ini/base_sanity_case.ini), so run this script again
after heroes have become stronger or weaker. To test the result, run the game with simulator_mode=sanity."""
import pathlib, re, sys
INI = pathlib.Path(__file__).parents[2] / 'res/ini'
MONSTERS, HEROES = INI / 'monster.ini', INI / 'base_sanity_case.ini'

# By monster: the barrier where the hero first meets it; how much of the hero's life a normal hit takes, in percent; the
# number of the hero's normal hits that defeat it; seconds between two chances to attack, and the chance in percent
STRENGTH = {
    42000001: (41000201, 1.8, 5, 1.5, 80),       # bandits
    42000005: (41000201, 1.8, 3, 2, 80),
    42000022: (41000201, 2.2, 7, 1.5, 80),
    42000021: (41000201, 2.2, 14, 1.5, 80),
    42000011: (41000202, 4, 6, 1.5, 80),
    42000102: (41000203, 5.5, 50, 1, 85),
    42000002: (41000204, 3.5, 6, 1.5, 80),     # ghosts
    42000003: (41000204, 4, 5, 2, 80),
    42000012: (41000204, 5, 20, 1.5, 80),
    42000013: (41000205, 6, 7, 1.5, 80),
    42000103: (41000206, 2.7, 49, 1, 85),
    42000004: (41000207, 2.2, 7, 1.5, 80),       # the pass of the black wind
    42000006: (41000207, 2.5, 6, 1.5, 80),
    42000007: (41000207, 2.8, 4, 2, 80),
    42000017: (41000207, 2.8, 16, 1.5, 80),
    42000101: (41000209, 4, 50, 1, 85),
    42000071: (41000301, 2.5, 5, 1.5, 80),       # the north: road, market and slope
    42000072: (41000301, 2.8, 6, 1.5, 80),
    42000081: (41000301, 4, 24, 1.5, 80),
    42000087: (41000301, 7, 6, 1, 100),
    42000074: (41000302, 2.8, 6, 1.5, 80),
    42000075: (41000302, 2.8, 6, 1.5, 80),
    42000082: (41000302, 5, 28, 1.5, 80),
    42000088: (41000302, 2.8, 5, 1.5, 80),
    42000106: (41000303, 3.2, 52, 1, 85),
    42000083: (41000304, 4, 26, 1.5, 80),       # the lamp stand in the north
    42000079: (41000305, 2.8, 6, 1.5, 80),
    42000084: (41000305, 4.5, 30, 1.5, 80),
    42000107: (41000306, 6.5, 58, 1, 85),
    42000076: (41000307, 3, 6, 1.5, 80),       # the town in the north
    42000089: (41000307, 5, 7, 1.5, 100),
    42000090: (41000307, 3.5, 4, 2, 80),
    42000085: (41000307, 4.5, 28, 1.5, 80),
    42000077: (41000308, 3, 6, 1.5, 80),
    42000086: (41000308, 4.5, 30, 1.5, 80),
    42000078: (41000309, 3, 6, 1.5, 80),
    42000104: (41000309, 4.5, 58, 1, 85),
}


def read_heroes():
    """The hero's attributes by barrier. Those of the last career in the table are used."""
    heroes = {}
    for section in re.split(r'^\[\d+\]$', HEROES.read_text(), flags=re.M)[1:]:
        hero = {key: int(value) for key, value in re.findall(r'^(\w+)=(\d+)$', section, re.M)}
        heroes[hero['barrier_id']] = hero
    return heroes


def strength(monster, section, heroes):
    """The new values for a monster, whose `section` of the table contains the old ones."""
    barrier, damage_percent, hits, attack_period, attack_chance = STRENGTH[monster]
    hero = heroes[barrier]
    defence = int(re.search(r'^ext_defence=(\d+)', section, re.M)[1])
    life = round(hits * (hero['total_attack'] - defence), -1)
    values = dict(hp=life, ext_attack=round(hero['total_defence'] + hero['hp'] * damage_percent / 100),
        atk_period=attack_period, atk_probality=attack_chance)

    # Some monsters become enraged when their life falls to the first number.
    rampage = re.search(r'^rampage_conf=\d+(.*)', section, re.M)
    if rampage:
        values['rampage_conf'] = '%d%s' % (round(life * 0.4, -1), rampage[1])
    return values


def main():
    heroes = read_heroes()
    text = MONSTERS.read_text()
    for monster in map(int, sys.argv[1:] or STRENGTH):
        found = re.search(r'^\[%d\]\n(?:(?!\[).*\n?)*' % monster, text, re.M)
        section = found[0]
        for key, value in strength(monster, section, heroes).items():
            section, count = re.subn(r'^%s=.*' % key, '%s=%s' % (key, value), section, flags=re.M)
            assert count == 1, 'monster %d must have exactly one %s' % (monster, key)
        text = text[:found.start()] + section + text[found.end():]
    MONSTERS.write_text(text)


main()
