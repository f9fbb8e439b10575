#!/usr/bin/python3
"""Sets the prices of all shops, and the coins, insight and experience that players earn in each game mode. It changes
them in the tables of res/ini; the value of each item is defined here. With --day it changes nothing, but prints what
players earn and need."""
import pathlib, re, sys
INI = pathlib.Path(__file__).parents[2] / 'res/ini'
GOLD, COIN, GOODS, INSIGHT, EXP, SPIRIT, GUILD, ARENA, RICH, HALBERD, RECHARGE = 1, 2, 3, 5, 6, 10, 12, 14, 16, 17, 18

BUYS = {GOLD: 1, COIN: 1000, SPIRIT: 10, GUILD: 20, ARENA: 10, RICH: 5, HALBERD: 1, RECHARGE: 10}  # units of each currency that are worth one gold

WORTH = {  # the value of goods, in gold
    80400202: 2, 80600202: 2, 80310202: 2, 80320202: 2, 80330202: 2,                     # fragments, equipment
    80400303: 6, 80600303: 6, 80310303: 6, 80320303: 6, 80330303: 6, 81600202: 10,
    81310303: 60, 81320303: 60, 81330303: 60, 81200303: 40, 81400303: 40, 81500303: 40, 81600303: 40, 81700303: 40,
    81800303: 40, 81900303: 40, 86100203: 60, 86200203: 60, 86300203: 60, 86400203: 60,
    **{82000001 + kind * 10000 + level * 100: price for kind in (1, 5, 9, 10, 11, 12, 14, 15)   # jade
        for level, price in ((1, 4), (2, 13), (3, 42))},
    87010001: 4, 87010002: 8, 87010003: 20, 87010004: 8, 87010005: 20, 87010006: 20,    # generals
    89020001: 4, 89020002: 8, 89020003: 20,                                              # sacred weapons
    87020001: .5, 87020002: 4, 89030101: 2, 89030102: 2, 89010001: 120, 89010002: 240, 89010003: 600,
    88020001: 5, 88020002: 12, 88020003: 30, 88050001: 4, 88061001: 20,                  # mounts
    85100401: 18, 85100402: 50, 90073101: 60, 90073201: 20, 90073202: 300, 90073203: 40, 90073204: 60, 90073205: 600,
    90073206: 90, 90450001: 80,
    91120001: 50, 91130001: 10, 91170001: 2, 91210001: 2, 91220001: 3, 91240001: 200, 91240002: 100, 91250001: 20,
    91260001: 50, 91270001: 3, 91280001: 360, 91290001: 10, 91290002: 20, 91290003: 40, 91300001: 30, 91330001: 2,
    91330002: 3}

A_MINUTE = {COIN: 90, INSIGHT: 2, EXP: 40}  # earned per minute of play, multiplied by the level of the place


def rows(name):
    sections = re.split(r'^\[(\w+)\]$', (INI / name).read_text(), flags=re.M)[1:]
    return {int(id): dict(re.findall(r'^(\w+)=(.*)$', text, re.M)) for id, text in zip(sections[::2], sections[1::2])}


def change(name, key, value):
    """Sets `key` in each row of a table to value(id, row)."""
    parts = re.split(r'^\[(\d+)\]$', (INI / name).read_text(), flags=re.M)
    for i in range(1, len(parts), 2):
        row = dict(re.findall(r'^(\w+)=(.*)$', parts[i + 1], re.M))
        parts[i + 1] = re.sub(r'^%s=.*' % key, '%s=%s' % (key, value(int(parts[i]), row)), parts[i + 1], flags=re.M)
        parts[i] = '[%s]' % parts[i]
    (INI / name).write_text(''.join(parts))


def smooth(number):
    """Rounds to two significant digits."""
    size = 10 ** max(0, len(str(int(number))) - 2)
    return max(1, round(number / size) * size)


def price(goods, number, currency):
    return smooth(WORTH[int(goods)] * int(number) * BUYS[int(currency)])


def pack(row):
    found = re.match(r'\{(\d+)', row.get('sell_param', ''))
    return found[1] if found else 1


def paid(key, level, minutes):
    """A function for `change` that sets the amounts of coins, insight and experience in the reward `key`."""
    def of(id, row):
        def amount(kind):
            return '{%s,%d' % (kind[1], smooth(A_MINUTE[int(kind[1])] * level(id, row) * minutes(id, row)))
        return re.sub(r'\{(%s),\d+' % '|'.join(map(str, A_MINUTE)), amount, row[key])
    return of


MONSTERS, GROUNDS = rows('monster.ini'), rows('base_hunt_ground.ini')
PAID = (  # table, key, the level of the place, minutes
    ('base_tower_barrier.ini', 'reward', lambda id, row: 11 + id, lambda id, row: 1),
    ('base_expedition_barrier.ini', 'reward', lambda id, row: 14 + 1.5 * id, lambda id, row: 2),
    ('base_team_barrier.ini', 'reward', lambda id, row: int(row['lv']), lambda id, row: 3 + int(row['hard_lv'])),
    ('base_demon.ini', 'rewards', lambda id, row: int(MONSTERS[int(row['monster_id'])]['lvl']), lambda id, row: 3),
    ('base_hunt_reward.ini', 'rewards', lambda id, row: int(GROUNDS[int(row['ground_id'])]['lv']), lambda id, row: id % 10),
    ('base_parkour_reward.ini', 'rewards', lambda id, row: int(row['barrier_lv']), lambda id, row: (id - 1) % 4 + 1),
)


def set_all():
    change('base_shop.ini', 'price', lambda id, row: price(row['goods_id'], pack(row), row['currency_type']))
    change('base_camp_business.ini', 'currency_num', lambda id, row: price(row['goods_id'], row['num'], row['currency_type']))
    for table, key, level, minutes in PAID:
        change(table, key, paid(key, level, minutes))


# ---------------------------------------------------------------- a player's day

def given(row, key, *kinds):
    """The amount of each of these `kinds` in the reward `key` of a row."""
    items = re.findall(r'\{(\d+),(\d+)', row.get(key, ''))
    return [sum(int(number) for type, number in items if int(type) == kind) for kind in kinds]


def card(row, kind):
    """The average amount of this kind of reward on a free card, which players turn over after winning a barrier."""
    pools = [[tuple(map(int, item)) for item in re.findall(r'\{(\d+),(\d+),(\d+),(\d+)\}', row['free_draw_reward_%d' % n])]
        for n in range(1, 5)]
    return sum(sum(number * weight for type, number, _, weight in pool if type == kind) / sum(item[3] for item in pool)
        for pool in pools) / 4


def day(level):
    """A player's activities on a day, the most rewarding first. Each row has a name, the required level, the minutes it
    takes, and the gold, coins, insight and experience that it gives. Fixed numbers are rewards that no table contains,
    because the game server decides them; these are the intended amounts."""
    def best(name, key, asks, times):
        open = [given(row, key, COIN, INSIGHT) for row in rows(name).values() if asks(row) <= level]
        return [times * number for number in max(open, default=[0, 0])]

    barriers = [row for row in rows('base_barrier.ini').values() if int(row['enable_lv']) <= level]
    story = [row for row in barriers if row['chapter_id'] in ('1', '2')][-1]
    drill = [row for row in barriers if row['chapter_id'] == '201'][-1:]
    runs = 240 / int(story['phy_strength'])
    coins, exp = given(story, 'reward', COIN, EXP)
    doors = rows('base_function.ini')
    tasks = [row for row in rows('base_everyday_task.ini').values()
        if int(doors.get(int(row['function_id']), {'open_lv': 0})['open_lv']) <= level]
    grown = level - 15 if level >= 40 else max(1, level - 15) / 2  # the factor by which the rewards of everyday tasks grow
    tower = [given(row, 'reward', COIN, EXP) for floor, row in rows('base_tower_barrier.ini').items() if 11 + floor <= level]
    march = [given(row, 'reward', COIN)[0] for id, row in rows('base_expedition_barrier.ini').items() if 11 + 1.5 * id <= level]
    hunts = [given(row, 'rewards', COIN, INSIGHT) for row in rows('base_hunt_reward.ini').values()
        if row['ground_id'] == ('2' if level >= 30 else '1')]
    demons = best('base_demon.ini', 'rewards', lambda row: int(MONSTERS[int(row['monster_id'])]['lvl']), 2)
    teams = best('base_team_barrier.ini', 'reward', lambda row: int(row['lv']) + 2 * int(row['hard_lv']), 2)
    return [row for row in (
        ('bank, gifts, signing in', 4, 2, 25, level * (2400 if level < 40 else 3000) + 3000, 0, 0),
        ('story, half of it swept', 1, .6 * runs, 0, *(runs * of for of in
            (coins + card(story, COIN), card(story, INSIGHT), exp))),
        ('drills', 10, 3, 0, 1000, 0, 2 * sum(given(row, 'reward', EXP)[0] for row in drill)),
        ('arena', 13, 6, 15, 12000, 0, 0),
        ('everyday tasks', 7, 1, 0, *(sum(given(row, 'rewards', kind)[0] for row in tasks) for kind in (COIN, INSIGHT)),
            grown * sum(int(row['base_exp']) for row in tasks)),
        ('barracks', 14, 4, 0, 1000 * level, 0, 0),
        ('trials', 9, 8, 0, 900 * level, 4 * level, 0),
        ('tower', 12, 12, 5, sum(floor[0] for floor in tower), 0, sum(floor[1] for floor in tower)),
        ('demons', 15, 6, 5, demons[0] + 4000, demons[1] + 20, 0),
        ('expedition', 15, 12, 0, sum(march), 0, 0),
        ('hunts', 14, 4, 0, *(2 * sum(chest[at] for chest in hunts) for at in (0, 1)), 0),
        ('team dungeons', 17, 12, 0, *teams, 0),
        ('guild', 17, 8, 0, 10000, 30, 0),
        ('board, ring, duels, flags, abyss, events', 16, 60, 40, 1500 * level, 3 * level, 0),
        ('camp war', 42, 6, 0, 60000, 50, 0)) if row[1] <= level]


def earned(level, minutes):
    """The gold, coins, insight and experience that a player of this level earns in so many minutes of a day."""
    sums = [0] * 4
    for name, opens, takes, *gains in day(level):
        share = min(1, minutes / takes)
        minutes -= share * takes
        sums = [a + share * b for a, b in zip(sums, gains)]
    return sums


def growth(level):
    """The coins and insight that it costs to improve equipment, skills and formations as far as this level allows."""
    steps = [int(row['need_coin']) for row in rows('base_strengthen_cost.ini').values() if 'need_coin' in row]
    quality = sum(8 * coins for at, coins in ((10, 800), (20, 6000), (30, 30000), (40, 80000)) if level >= at)
    forms = sum(int(row['coin']) * 1e4 / int(row['upgrade_rate'])
        for row in rows('base_attform_attack.ini').values() if int(row['enable_lv']) <= level)
    skills = [(int(row['learnCoin']), int(row['learnEnergy'])) for row in rows('skillLevel.ini').values()
        if row['skillId'].startswith('301') and 'learnCoin' in row and int(row['learnLevel']) <= level]
    return 8 * sum(steps[:level]) + quality + forms + sum(coins for coins, _ in skills), sum(insight for _, insight in skills)


def tell_days():
    print('level minutes   gold    coins insight     exp  levels')
    for level in 10, 20, 30, 45:
        for minutes in 20, 60, 180:
            gains = earned(level, minutes)
            levels = gains[3] / int(rows('base_exp.ini')[level]['exp'])
            print('%5d %7d %6d %8d %7d %7d %7.1f' % (level, minutes, *gains, levels))
        print('   improving everything as far as level %d allows costs %d coins and %d insight' % (level, *growth(level)))


if __name__ == '__main__':
    tell_days() if '--day' in sys.argv else set_all()
