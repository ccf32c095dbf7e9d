#!/usr/bin/python3
"""Films the game itself, one race after another: assets/videos/racing.webm. `film.py cut` uses the takes that are there."""

import os
import subprocess
import sys

ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..')
TAKES = os.path.join(ROOT, 'build', 'art', 'film')
FILM = os.path.join(ROOT, 'assets', 'videos', 'racing.webm')

# Level, first second of the race, length in seconds
SCENES = (('zone1-05', 0, 4.6), ('zone3-05', 3.6, 3.6), ('zone4-07', 4, 3.6), ('zone6-08', 4, 4))
RATE = 30  # pictures in a second


def shoot():
    for i, (level, start, length) in enumerate(SCENES):
        folder = os.path.join(TAKES, str(i))
        subprocess.run([os.path.join(ROOT, 'tool'), 'film', level, str(start), str(length), folder], check=True)


def cut():
    takes, parts = [], ''
    for i in range(len(SCENES)):
        folder = os.path.join(TAKES, str(i))
        takes += ['-framerate', str(RATE), '-i', os.path.join(folder, '%04d.jpg'), '-i', os.path.join(folder, 'sound.wav')]
        parts += f'[{2 * i}][{2 * i + 1}]'
    end = sum(length for _, _, length in SCENES)
    filters = (f'{parts}concat=n={len(SCENES)}:a=1[pictures][sound];'
               f'[pictures]scale=640:360:flags=area:out_color_matrix=bt709:out_range=tv,format=yuv420p,fade=out:st={end - 0.5}:d=0.5[seen];'
               f'[sound]afade=out:st={end - 0.5}:d=0.5[heard]')
    os.makedirs(os.path.dirname(FILM), exist_ok=True)
    subprocess.run(['ffmpeg', '-v', 'error', '-y', *takes, '-filter_complex', filters, '-map', '[seen]', '-map', '[heard]',
                    '-c:v', 'libvpx-vp9', '-crf', '50', '-b:v', '0', '-g', '60', '-deadline', 'good', '-cpu-used', '1', '-row-mt', '1',
                    '-colorspace', 'bt709', '-c:a', 'libopus', '-b:a', '64k',
                    '-cues_to_front', '1', '-fflags', '+bitexact', '-map_metadata', '-1', FILM], check=True)


if __name__ == '__main__':
    if sys.argv[1:] != ['cut']:
        shoot()
    cut()
