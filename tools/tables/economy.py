#!/usr/bin/python3
"""Sets the prices of all shops, and the coins, insight and experience that players earn in each game mode. It changes
them in the tables of res/ini; the value of each item is defined here. With --day it changes nothing, but prints what
players earn and need."""
import pathlib, re, sys
from typing import NamedTuple
INI = pathlib.Path(__file__).parents[2] / 'res/ini'

# Currencies and other types of rewards
GOLD, COIN, INSIGHT, EXP, SPIRIT, GUILD, ARENA, RICH, HALBERD, RECHARGE = 1, 2, 5, 6, 10, 12, 14, 16, 17, 18
UNITS_PER_GOLD = {GOLD: 1, COIN: 1000, SPIRIT: 10, GUILD: 20, ARENA: 10, RICH: 5, HALBERD: 1, RECHARGE: 10}

# The value of goods, in gold
JADE = {82000001 + kind * 10000 + level * 100: value
    for kind in (1, 5, 9, 10, 11, 12, 14, 15)
    for level, value in ((1, 4), (2, 13), (3, 42))}
GOODS = {
    80400202: 2, 80600202: 2, 80310202: 2, 80320202: 2, 80330202: 2,                     # fragments, equipment
    80400303: 6, 80600303: 6, 80310303: 6, 80320303: 6, 80330303: 6, 81600202: 10,
    81310303: 60, 81320303: 60, 81330303: 60, 81200303: 40, 81400303: 40, 81500303: 40, 81600303: 40, 81700303: 40,
    81800303: 40, 81900303: 40, 86100203: 60, 86200203: 60, 86300203: 60, 86400203: 60,
    **JADE,
    87010001: 4, 87010002: 8, 87010003: 20, 87010004: 8, 87010005: 20, 87010006: 20,    # generals
    89020001: 4, 89020002: 8, 89020003: 20,                                              # sacred weapons
    87020001: .5, 87020002: 4, 89030101: 2, 89030102: 2, 89010001: 120, 89010002: 240, 89010003: 600,
    88020001: 5, 88020002: 12, 88020003: 30, 88050001: 4, 88061001: 20,                  # mounts
    85100401: 18, 85100402: 50, 90073101: 60, 90073201: 20, 90073202: 300, 90073203: 40, 90073204: 60, 90073205: 600,
    90073206: 90, 90450001: 80,
    91120001: 50, 91130001: 10, 91170001: 2, 91210001: 2, 91220001: 3, 91240001: 200, 91240002: 100, 91250001: 20,
    91260001: 50, 91270001: 3, 91280001: 45, 91290001: 10, 91290002: 20, 91290003: 40, 91300001: 30, 91330001: 2,
    91330002: 3}

EARNED_PER_MINUTE = {COIN: 90, INSIGHT: 2, EXP: 40}  # multiplied by the level of the place


def rows(table):
    sections = re.split(r'^\[(\w+)\]$', (INI / table).read_text(), flags=re.M)[1:]
    return {int(id): dict(re.findall(r'^(\w+)=(.*)$', text, re.M)) for id, text in zip(sections[::2], sections[1::2])}


def set_column(table, key, value):
    """Sets `key` in each row of a table to value(id, row)."""
    start, *sections = re.split(r'^\[(\d+)\]$', (INI / table).read_text(), flags=re.M)
    text = start
    for id, body in zip(sections[::2], sections[1::2]):
        row = dict(re.findall(r'^(\w+)=(.*)$', body, re.M))
        text += '[%s]' % id + re.sub(r'^%s=.*' % key, '%s=%s' % (key, value(int(id), row)), body, flags=re.M)
    (INI / table).write_text(text)


def two_digits(number):
    """Rounds to two significant digits, but not to 0."""
    unit = 10 ** max(0, len(str(int(number))) - 2)
    return max(1, round(number / unit) * unit)


def price(goods, count, currency):
    return two_digits(GOODS[int(goods)] * int(count) * UNITS_PER_GOLD[int(currency)])


def pack_size(row):
    """How many pieces a shop sells together."""
    first_number = re.match(r'\{(\d+)', row.get('sell_param', ''))
    return first_number[1] if first_number else 1


def scaled_reward(key, level, minutes):
    """A function for `set_column` that sets the amounts of coins, insight and experience in the reward `key`. `level`
    and `minutes` are functions of id and row: the level of the place, and the time that it takes to earn the reward."""
    def value(id, row):
        def item(found):
            kind = int(found[1])
            return '{%d,%d' % (kind, two_digits(EARNED_PER_MINUTE[kind] * level(id, row) * minutes(id, row)))
        return re.sub(r'\{(%s),\d+' % '|'.join(map(str, EARNED_PER_MINUTE)), item, row[key])
    return value


MONSTERS, HUNTING_GROUNDS = rows('monster.ini'), rows('base_hunt_ground.ini')


def demon_level(row):
    return int(MONSTERS[int(row['monster_id'])]['lvl'])


def hunt_level(row):
    return int(HUNTING_GROUNDS[int(row['ground_id'])]['lv'])


REWARDS = (  # table, key, the level of the place, minutes
    ('base_tower_barrier.ini', 'reward', lambda id, row: 11 + id, lambda id, row: 1),
    ('base_expedition_barrier.ini', 'reward', lambda id, row: 14 + 1.5 * id, lambda id, row: 2),
    ('base_team_barrier.ini', 'reward', lambda id, row: int(row['lv']), lambda id, row: 3 + int(row['hard_lv'])),
    ('base_demon.ini', 'rewards', lambda id, row: demon_level(row), lambda id, row: 3),
    ('base_hunt_reward.ini', 'rewards', lambda id, row: hunt_level(row), lambda id, row: id % 10),
    ('base_parkour_reward.ini', 'rewards', lambda id, row: int(row['barrier_lv']), lambda id, row: (id - 1) % 4 + 1),
)


def set_all():
    set_column('base_shop.ini', 'price', lambda id, row: price(row['goods_id'], pack_size(row), row['currency_type']))
    set_column('base_camp_business.ini', 'currency_num',
        lambda id, row: price(row['goods_id'], row['num'], row['currency_type']))
    for table, key, level, minutes in REWARDS:
        set_column(table, key, scaled_reward(key, level, minutes))


# ---------------------------------------------------------------- a player's day

class Activity(NamedTuple):
    name: str
    required_level: int
    minutes: float
    gold: float = 0
    coins: float = 0
    insight: float = 0
    exp: float = 0


def amount(row, key, kind):
    """How much of this kind the reward `key` of a row contains."""
    items = re.findall(r'\{(\d+),(\d+)', row.get(key, ''))
    return sum(int(number) for type, number in items if int(type) == kind)


def total(rows, key, kind):
    return sum(amount(row, key, kind) for row in rows)


def average_on_card(barrier, kind):
    """The average amount of this kind of reward on a free card, which players turn over after winning a barrier."""
    averages = []
    for n in range(1, 5):
        items = re.findall(r'\{(\d+),(\d+),(\d+),(\d+)\}', barrier['free_draw_reward_%d' % n])
        items = [tuple(map(int, item)) for item in items]
        weights = sum(weight for _, _, _, weight in items)
        averages.append(sum(number * weight for type, number, _, weight in items if type == kind) / weights)
    return sum(averages) / 4


def best_reward(table, key, level, required_level):
    """The coins and insight of the best reward that a player of this level can earn. `required_level` is a function of
    the row."""
    rewards = [(amount(row, key, COIN), amount(row, key, INSIGHT)) for row in rows(table).values()
        if required_level(row) <= level]
    return max(rewards, default=(0, 0))


def story(level):
    """The last story barrier that is open, as often as the daily strength allows. Half of the victories are sweeps."""
    barrier = [row for row in rows('base_barrier.ini').values()
        if int(row['enable_lv']) <= level and row['chapter_id'] in ('1', '2')][-1]
    times = 240 / int(barrier['phy_strength'])
    return Activity('story, half of it swept', 1, .6 * times,
        coins=times * (amount(barrier, 'reward', COIN) + average_on_card(barrier, COIN)),
        insight=times * average_on_card(barrier, INSIGHT),
        exp=times * amount(barrier, 'reward', EXP))


def drills(level):
    open_drills = [row for row in rows('base_barrier.ini').values()
        if int(row['enable_lv']) <= level and row['chapter_id'] == '201']
    return Activity('drills', 10, 3, coins=1000, exp=2 * total(open_drills[-1:], 'reward', EXP))


def everyday_tasks(level):
    features = rows('base_function.ini')

    def is_open(task):
        feature = features.get(int(task['function_id']))
        return feature is None or int(feature['open_lv']) <= level
    tasks = [row for row in rows('base_everyday_task.ini').values() if is_open(row)]
    exp_factor = level - 15 if level >= 40 else max(1, level - 15) / 2
    return Activity('everyday tasks', 7, 1, coins=total(tasks, 'rewards', COIN),
        insight=total(tasks, 'rewards', INSIGHT), exp=exp_factor * sum(int(row['base_exp']) for row in tasks))


def tower(level):
    floors = [row for floor, row in rows('base_tower_barrier.ini').items() if 11 + floor <= level]
    return Activity('tower', 12, 12, gold=5, coins=total(floors, 'reward', COIN), exp=total(floors, 'reward', EXP))


def demons(level):
    coins, insight = best_reward('base_demon.ini', 'rewards', level, demon_level)
    return Activity('demons', 15, 6, gold=5, coins=2 * coins + 4000, insight=2 * insight + 20)


def expedition(level):
    barriers = [row for id, row in rows('base_expedition_barrier.ini').items() if 11 + 1.5 * id <= level]
    return Activity('expedition', 15, 12, coins=total(barriers, 'reward', COIN))


def hunts(level):
    ground = '2' if level >= 30 else '1'
    chests = [row for row in rows('base_hunt_reward.ini').values() if row['ground_id'] == ground]
    return Activity('hunts', 14, 4, coins=2 * total(chests, 'rewards', COIN),
        insight=2 * total(chests, 'rewards', INSIGHT))


def team_dungeons(level):
    coins, insight = best_reward('base_team_barrier.ini', 'reward', level,
        lambda row: int(row['lv']) + 2 * int(row['hard_lv']))
    return Activity('team dungeons', 17, 12, coins=2 * coins, insight=2 * insight)


def day(level):
    """A player's activities on a day, the most rewarding first. Fixed numbers are rewards that no table contains,
    because the game server decides them; these are the intended amounts."""
    activities = (
        Activity('bank, gifts, signing in', 4, 2, gold=25, coins=level * (2400 if level < 40 else 3000) + 3000),
        story(level),
        drills(level),
        Activity('arena', 13, 6, gold=15, coins=12000),
        everyday_tasks(level),
        Activity('barracks', 14, 4, coins=1000 * level),
        Activity('trials', 9, 8, coins=900 * level, insight=4 * level),
        tower(level),
        demons(level),
        expedition(level),
        hunts(level),
        team_dungeons(level),
        Activity('guild', 17, 8, coins=10000, insight=30),
        Activity('board, ring, duels, flags, abyss, events', 16, 60, gold=40, coins=1500 * level, insight=3 * level),
        Activity('camp war', 42, 6, coins=60000, insight=50),
    )
    return [activity for activity in activities if activity.required_level <= level]


def earned(level, minutes):
    """The gold, coins, insight and experience that a player of this level earns in so many minutes of a day."""
    sums = [0] * 4
    for activity in day(level):
        share = min(1, minutes / activity.minutes)
        minutes -= share * activity.minutes
        gains = activity.gold, activity.coins, activity.insight, activity.exp
        sums = [earlier + share * gain for earlier, gain in zip(sums, gains)]
    return sums


def growth(level):
    """The coins and insight that it costs to improve equipment, skills and formations as far as this level allows."""
    pieces = 8  # of equipment
    strengthening = [int(row['need_coin']) for row in rows('base_strengthen_cost.ini').values() if 'need_coin' in row]
    quality = sum(pieces * coins for required_level, coins in ((10, 800), (20, 6000), (30, 30000), (40, 80000))
        if level >= required_level)
    # The success rate is in 1/10000. Players pay for each try.
    formations = sum(int(row['coin']) * 1e4 / int(row['upgrade_rate'])
        for row in rows('base_attform_attack.ini').values() if int(row['enable_lv']) <= level)
    skills = [row for row in rows('skillLevel.ini').values()
        if row['skillId'].startswith('301') and 'learnCoin' in row and int(row['learnLevel']) <= level]
    coins = (pieces * sum(strengthening[:level]) + quality + formations
        + sum(int(row['learnCoin']) for row in skills))
    return coins, sum(int(row['learnEnergy']) for row in skills)


def print_days():
    print('level minutes   gold    coins insight     exp  levels')
    for level in 10, 20, 30, 45:
        for minutes in 20, 60, 180:
            gold, coins, insight, exp = earned(level, minutes)
            levels = exp / int(rows('base_exp.ini')[level]['exp'])
            print('%5d %7d %6d %8d %7d %7d %7.1f' % (level, minutes, gold, coins, insight, exp, levels))
        coins, insight = growth(level)
        print(f'   improving everything as far as level {level} allows costs {int(coins)} coins and {insight} insight')


if __name__ == '__main__':
    if '--day' in sys.argv:
        print_days()
    else:
        set_all()
