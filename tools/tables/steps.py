#!/usr/bin/python3
"""Writes long tables of res/ini whose rows follow a rule: levels and stars of generals, steps of formations, experience
from training, the talent tree, and guild skills."""
import pathlib, re
INI = pathlib.Path(__file__).parents[2] / 'res/ini'


def write(name, about, rows):
    text = ['; %s. Written by tools/tables/steps.py\n' % about]
    text += ['[%d]\n' % id + ''.join('%s=%s\n' % pair for pair in row.items()) for id, row in rows.items()]
    (INI / name).write_text('\n'.join(text))


write('base_general_upgrade.ini', 'Experience that a general needs to reach the level from the previous one',
    {n: dict(target_lv=n, exp_required=10 * round(5 * n**1.6)) for n in range(1, 101)})

SPIRITS = (10, 20, 40, 80, 150)     # for the first five stars; the costs of further stars are calculated below
write('base_general_upstar.ini', 'The cost of reaching a star with a general',
    {n: dict(target_star=n, spirit_required=SPIRITS[n - 1] if n < 6 else 150 + 50 * (n - 5),
        coin_required=(1000, 3000, 8000, 20000, 50000)[n - 1] if n < 6 else 50000 + 30000 * (n - 5)) for n in range(1, 16)})

forms = re.findall(r'\[(\d+)\]\nname=.*\nattr_type=(\d+)\nenable_lv=(\d+)', (INI / 'base_attform.ini').read_text())
EASY = (9400, 7400, 6600, 6000, 5400, 4900, 4400, 4000, 3700)  # success rate (1/10000) of the first step of each level
steps = {}
for form, attribute, opens in (map(int, row) for row in forms):
    for level in range(1, 10):
        for step in range(1, 9):
            steps[form * 10000 + level * 100 + step] = dict(form=form, lv=level, pos=step, enable_lv=opens + 5 * (level - 1),
                attr_add=(30 if attribute == 1 else 3) * level, strategy=10 * level + step, coin=200 * level * step,
                gold=2 * level, upgrade_rate=max(1500, EASY[level - 1] - (600 if level < 3 else 350) * (step - 1)))
    # The costs of a step are in the row of the next one, so the very last step needs another row.
    steps[form * 10000 + 1001] = {**steps[form * 10000 + 908], 'lv': 10, 'pos': 1}
write('base_attform_attack.ini',
    'Formations: eight steps for each level. The id is formation * 10000 + level * 100 + step. upgrade_rate: in 1/10000', steps)

write('base_exercise_exp.ini', 'Experience for each second of offline training, by role level',
    {n: dict(exp=1 + n // 45) for n in range(1, 101)})

# Each page has a trunk of seven talents. Every second one has two branches. On the first five pages, the last talent of
# the trunk teaches a skill.
talents = {}
for page in range(1, 26):
    for trunk in range(1, 8):
        for branch in range(3 if trunk % 2 == 0 else 1):
            step = (page - 1) * 7 + trunk
            kind = (1, 14, 5, 9, 10, 11, 12)[trunk - 1] if branch != 1 else 1
            row = dict(level=page, trunk_value=trunk, branch_value=branch, required_lv=min(100, 15 + step // 2),
                need_coin=1000 * step + 500 * branch, need_experience=200 * step + 100 * branch)
            if trunk == 7 and page < 6:
                row.update({'carrer_%d_skill' % career: 30000 + 100 * career + page for career in (1, 2, 3)})
            else:
                row.update(ba_type=kind, ba_value=(100 if kind == 1 else 10) * page)
            talents[page * 100 + trunk * 10 + branch] = row
write('base_talent.ini', 'Talents. The id is page * 100 + trunk * 10 + branch', talents)

STUDIES = ('聚财', '战斗所得铜钱增加', 2), ('勤学', '战斗所得经验增加', 2), ('悟道', '战斗所得心得增加', 3), ('韬略', '获得的兵略增加', 3)
write('base_guild_skill.ini', 'Levels of the guild skills. buff_param: the kind of bonus, and its size in percent', {skill * 100 + level: dict(skill_id=skill, skill_name=name,
    skill_lv=level, skill_desc='研习%s：%s%d%%' % (name, gives, percent * level), upgrade_required_lv=level,
    upgrade_required_wealth=5000 * level**2, study_required_donate=40 * level, buff_param='[%d,%d]' % (skill, percent * level))
    for skill, (name, gives, percent) in enumerate(STUDIES, 1) for level in range(1, 11)})
