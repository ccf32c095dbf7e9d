"""All icons of the game: 24 x 24 grid, live area 2..22, stroke 2, round ends.

Run it to write assets/textures/Icons/NAME.png for each icon.

An icon is a string of short words:
  l:PATH   line
  b:PATH   body: line and a soft fill (28 %) of the same colour
  s:PATH   solid
  c:X,Y,R  circle as a line      d:X,Y,R  circle with soft fill      o:X,Y,R  solid dot
  #RRGGBB:PATH   body in that colour with an ink line      k#RRGGBB:PATH  line in that colour, ink around it
One-colour icons are tinted by the game: draw them white, multiply with the role's colour.
"""
import os
import subprocess

INK = "#2B1730"

# ---------------------------------------------------------------- one colour, tinted
ICONS = {
    # bike parts
    "handlebar": "l:M5.5 7.5h2.2l2.3 7.5h4l2.3-7.5h2.2|l:M8.8 11h6.4|s:M2 6.5h4v2H2z|s:M18 6.5h4v2h-4z|l:M12 15v4.5",
    "engine": "b:M9 3h6v9H9z|l:M6.5 4.5h11M6.5 8.5h11|b:M4 14.5a2.5 2.5 0 0 1 2.5-2.5H15l5 3.5V18a3 3 0 0 1-3 3H7a3 3 0 0 1-3-3z|o:10,16.6,1.7",
    "ecu": "b:M6 8a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2z|l:M9.5 2.5V6M14.5 2.5V6M9.5 18v3.5M14.5 18v3.5M2.5 9.5H6M2.5 14.5H6M18 9.5h3.5M18 14.5h3.5|s:M13 8.8 9.8 12.6h2.3l-1 2.9 3.4-3.9h-2.4z",
    "suspension": "o:12,3.2,1.2|o:12,20.8,1.2|l:M7 6h10M7 18h10|l:M17 6 7 9.2 17 12 7 14.8 17 18",
    "exhaust": "l:M2.5 4v3.5c0 4.5 2 7 5.5 7.5|b:M8 12.2 17.5 9l2.5 2 .8 3.5-1.8 2.7-10 1.6z|l:M13 10.7l1.2 7.2|l:M22 6.5c-1.7 0-1.7-2.5-3.5-2.5",
    "plastics": "b:M2 12C6 4.5 14 2.5 22 6c-3 .7-5 2.2-6.4 4.8C11.5 9.5 7 9.8 2 12z|l:M4.8 21.5a7.2 7.2 0 0 1 14.4 0|o:12,20.7,1.8",
    "tires": "b:M6 8c0-3.6 2.4-5.8 6-5.8S18 4.4 18 8v8c0 3.6-2.4 5.8-6 5.8S6 19.6 6 16z|l:M6 9l6 3.5L18 9M6 15l6 3.5 6-3.5M12 2.5v4",
    "wheels": "d:12,12,9.5|o:12,12,2.2|l:M12 3.5v6M12 14.5v6M4.6 7.8l5.2 3M14.2 13.2l5.2 3M4.6 16.2l5.2-3M14.2 10.8l5.2-3",
    # rider gear
    "helmet": "b:M13.5 8.8 11.5 12l2 3 7.5-.5 1 4.5-3 2.5H9.5C5 20.5 2.5 17.5 2.5 13 2.5 7.8 6 4.8 11 4.8z|b:M10.5 5.2 21.5 2.2 20 7.5l-6.5 1.3z|l:M19.5 8v6.2",
    "goggles": "b:M5.5 6.5h13A3.5 3.5 0 0 1 22 10v3.4a4 4 0 0 1-4 4h-1.4c-2 0-2.4-2.6-4.6-2.6s-2.6 2.6-4.6 2.6H6a4 4 0 0 1-4-4V10a3.5 3.5 0 0 1 3.5-3.5z|l:M6.2 12l2.4-2.2M10.6 12.4l1.4-1.3",
    "gloves": "b:M7.5 21.5V17l-4-4.6a1.8 1.8 0 0 1 2.7-2.4l1.9 1.8V5.4a1.65 1.65 0 0 1 3.3 0V4.1a1.65 1.65 0 0 1 3.3 0v1.3a1.6 1.6 0 0 1 3.2.2v2.1a1.5 1.5 0 0 1 3 0V13c0 2-1 3.2-2.4 4.4v4.1z|l:M11.4 5.5v4.4M14.7 5.5v4.4M17.9 8v2.6",
    "jersey": "b:M8.2 3 3.4 5.6 1.9 14l3.6.8L7 11.4V21h10v-9.6l1.5 3.4 3.6-.8-1.5-8.4L15.8 3c-.8 1.7-2.2 2.5-3.8 2.5S9 4.7 8.2 3z|l:M10 16.5l2-6h2.2",
    "pants": "b:M6 2.5h12L20 21.5h-5.8L12 11l-2.2 10.5H4z|l:M5.6 7h12.8|l:M6.2 13.5h2.6M15.2 13.5h2.6",
    "boots": "b:M6.5 2.5h7.8L15 12l4.8 2.4c1.4.7 2 1.8 2 3.2v3.4H5V14z|l:M9.5 6.6h4.6M9 10.8h5.6M5 17.6h7.4",
    # stats
    "speed": "l:M4.9 18.6a9.6 9.6 0 1 1 14.2 0|l:M12 13.4l4.4-4.6|o:12,13.4,2.1|l:M12 4.2v.8M4 12.4h.8M19.2 12.4h.8",
    "acceleration": "b:M3 5.5h4.5l5 6.5-5 6.5H3L8 12z|b:M12 5.5h4.5l5 6.5-5 6.5H12l5-6.5z",
    "traction": "d:12,9.5,7|o:12,9.5,1.8|l:M2 21l2.5-3 2.5 3 2.5-3L12 21l2.5-3 2.5 3 2.5-3 2.5 3",
    "handling": "l:M12 21.5V17a5 5 0 0 0-5-5H3M6.6 8 2.6 12l4 4M12 17a5 5 0 0 1 5-5h4M17.4 8l4 4-4 4|l:M12 3v5",
    "weight": "c:12,5.2,2.7|b:M7 8.5h10l3.4 11.2A1.4 1.4 0 0 1 19 21.5H5a1.4 1.4 0 0 1-1.4-1.8z|l:M9.5 15.5h5",
    # challenges; the bike is always two wheels and a bar
    "backflip": "l:M3.2 8.2A9.6 9.6 0 1 1 2.6 14M2.6 3.4l.5 5 5-.6|c:8.6,14.2,2|c:15.4,10.2,2|l:M10.4 13.2l3.2-2",
    "frontflip": "l:M20.8 8.2A9.6 9.6 0 1 0 21.4 14M21.4 3.4l-.5 5-5-.6|c:8.6,10.2,2|c:15.4,14.2,2|l:M10.4 11.2l3.2 2",
    "wheelie": "l:M2 21.5h20|d:7,15.2,3.4|d:17,6.2,3.4|l:M9.6 12.9l4.8-4.4|l:M21.4 14.5a9 9 0 0 0 .2-3",
    "nose-wheelie": "l:M2 21.5h20|d:17,15.2,3.4|d:7,6.2,3.4|l:M14.4 12.9 9.6 8.5|l:M2.6 14.5a9 9 0 0 1-.2-3",
    "air-time": "d:6,7,3.6|d:18,7,3.6|l:M9.6 7h4.8|l:M2 21.5h20|l:M7 14.2v3M12 12.2v5M17 14.2v3",
    "lean-back": "d:6.4,18,3.5|d:17.6,18,3.5|l:M9.9 18h4.2|l:M18.5 9.5C16.6 4.8 9.6 3.6 5 8.4M4.6 3.4V9h5.6",
    "lean-forward": "d:6.4,18,3.5|d:17.6,18,3.5|l:M9.9 18h4.2|l:M5.5 9.5C7.4 4.8 14.4 3.6 19 8.4M19.4 3.4V9h-5.6",
    "stay-on-ground": "d:6.4,14,3.6|d:17.6,14,3.6|l:M10 14h4|l:M2 21.5h20|l:M12 2.5v6M9 5.8l3 3 3-3",
    "combo": "d:8.8,9,6.3|d:14.5,15.5,6.3|l:M19.5 2.5v5M17 5h5",
    "time": "d:12,13.5,8|l:M12 13.5V9M9.5 2.5h5M18.6 6.2l1.4-1.4",
    "lap": "l:M7 6h9.5a5.5 5.5 0 0 1 0 11H15M17.5 17H7.5a5.5 5.5 0 0 1-3.8-9.5|l:M10 2.8 6.6 6 10 9.2|l:M14.6 13.8 18 17l-3.4 3.2",
    "avoid": "c:12,12,9.5|l:M5.4 5.4l13.2 13.2",
    "avoid-dirt": "l:M2 21.5h20|b:M5 18c.5-4.5 3-7 7-7s6.5 2.5 7 7z|l:M8 2.5l8 6M16 2.5l-8 6",
    "avoid-sand": "l:M2 21.5h20|l:M3 17.5c3 0 3-3 6-3s3 3 6 3 3-3 6-3|l:M8 2.5l8 7M16 2.5l-8 7",
    "avoid-section": "l:M2 21.5h20M5 21.5V12M19 21.5V12|b:M3.5 9.5h17v5h-17z|l:M8.5 14.5l2.5-5M14 14.5l2.5-5|l:M12 2.5v3",
    "crash": "b:M12 2.2l2.5 5.3 5.3-2.3-1.7 5.5 4 3.3-5.3 1.3.2 5.7-4.5-3.5L8 21.5l-.5-5.7L2 14.2l4.2-3.5L4.5 5l5.2 2.5z",
    "avoid-crash": "b:M12 2.5l8.5 3v6c0 5-3.3 8.3-8.5 10-5.2-1.7-8.5-5-8.5-10v-6z|l:M8 12l3 3 5.2-6",
    # shell
    "lock": "b:M5 11.5a1.5 1.5 0 0 1 1.5-1.5h11a1.5 1.5 0 0 1 1.5 1.5v8a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2z|l:M8 10V7a4 4 0 0 1 8 0v3|l:M12 14.5v3",
    "timer": "d:12,12,9.5|l:M12 6.5V12l3.8 2.6",
    "play": "b:M6.5 4.2c0-1.2 1.2-1.9 2.2-1.3l11.5 7.8c.9.6.9 2 0 2.6L8.7 21.1c-1 .6-2.2-.1-2.2-1.3z",
    "pause": "s:M6 4h3.5v16H6z|s:M14.5 4H18v16h-3.5z",
    "restart": "l:M20.5 13a8.6 8.6 0 1 1-2.7-7.3M20.8 3v5.3h-5.3",
    "home": "b:M4.5 10.5V20a1.5 1.5 0 0 0 1.5 1.5h12a1.5 1.5 0 0 0 1.5-1.5v-9.5L12 3.5z|l:M2 12.5 12 3l10 9.5|l:M10 21.5v-6h4v6",
    "back": "l:M20.5 12H4M10.5 5 3.5 12l7 7",
    "next": "l:M3.5 12H20M13.5 5l7 7-7 7",
    "settings": "l:M3 6.5h6M15 6.5h6M3 17.5h2.5M11.5 17.5H21|d:12,6.5,3|d:8.5,17.5,3",
    "sound": "b:M3 9h4l5.5-5v16L7 15H3z|l:M16 8.5a5 5 0 0 1 0 7M18.8 5.3a9.5 9.5 0 0 1 0 13.4",
    "sound-off": "b:M3 9h4l5.5-5v16L7 15H3z|l:M16.5 9.5l5 5M21.5 9.5l-5 5",
    "help": "l:M7.5 8.5A4.6 4.6 0 0 1 12 4c2.7 0 4.7 1.8 4.7 4.2 0 3.5-4.7 3.7-4.7 7.3|o:12,20,1.5",
    "profile": "d:12,7.5,4.8|b:M3.5 21.5c.4-4.6 3.7-7 8.5-7s8.1 2.4 8.5 7z",
    "friends": "d:8.5,8,4|b:M2 20.5c.3-4 2.7-6 6.5-6s6.2 2 6.5 6z|l:M15 4.3a4 4 0 0 1 0 7.4M18 14.7c2.5.8 3.8 2.8 4 5.8",
    "search": "d:10.5,10.5,7.5|l:M16 16l5.5 5.5",
    "sort": "l:M7 4v16M3 16l4 4 4-4M13 5h8.5M13 11h6M13 17h3.5",
    "sort-none": "l:M7 9.5 12 4.5l5 5M7 14.5l5 5 5-5",
    "sort-asc": "l:M5 15.5l7-7 7 7",
    "sort-desc": "l:M5 8.5l7 7 7-7",
    "document": "b:M5 4a1.5 1.5 0 0 1 1.5-1.5h8L19 7v13a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 5 20z|l:M14 2.8v4.7h4.7M8.5 12h7M8.5 16.5h7",
    "privacy": "b:M12 2.5l8.5 3v6c0 5-3.3 8.3-8.5 10-5.2-1.7-8.5-5-8.5-10v-6z|o:12,10,2.2|l:M12 11v4.5",
    "trash": "b:M5 7h14l-1.2 13a1.6 1.6 0 0 1-1.6 1.5H7.8A1.6 1.6 0 0 1 6.2 20z|l:M2.5 7h19M9 6.5V3h6v3.5M10 11.5v5.5M14 11.5v5.5",
    "edit": "b:M3.5 20.5l1-5L16 4a2.1 2.1 0 0 1 3 0l1 1a2.1 2.1 0 0 1 0 3L8.5 19.5z|l:M13.5 6.5l4 4",
    "undo": "l:M8 4 3.5 8.5 8 13M4 8.5h10.5a6 6 0 0 1 0 12H9",
    "redo": "l:M16 4l4.5 4.5L16 13M20 8.5H9.5a6 6 0 0 0 0 12H15",
    "copy": "b:M8 9.5A1.5 1.5 0 0 1 9.5 8h10.5a1.5 1.5 0 0 1 1.5 1.5V20a1.5 1.5 0 0 1-1.5 1.5H9.5A1.5 1.5 0 0 1 8 20z|l:M4.5 16H4a1.5 1.5 0 0 1-1.5-1.5V4A1.5 1.5 0 0 1 4 2.5h10.5A1.5 1.5 0 0 1 16 4v.5",
    "paste": "l:M16 4.5h2.5A1.5 1.5 0 0 1 20 6v14a1.5 1.5 0 0 1-1.5 1.5h-13A1.5 1.5 0 0 1 4 20V6a1.5 1.5 0 0 1 1.5-1.5H8|b:M8 2.5h8V7H8z|l:M12 10.5v7M8.8 14.5l3.2 3 3.2-3",
    "more": "o:4.5,12,2.2|o:12,12,2.2|o:19.5,12,2.2",
    "upload": "l:M12 16V3.5M6.5 8.5 12 3l5.5 5.5M3 15.5V20a1.5 1.5 0 0 0 1.5 1.5h15A1.5 1.5 0 0 0 21 20v-4.5",
    "heart": "b:M12 21C5.5 16.5 2.5 13 2.5 8.8 2.5 5.8 4.7 3.5 7.5 3.5c2 0 3.6 1 4.5 2.8.9-1.8 2.5-2.8 4.5-2.8 2.8 0 5 2.3 5 5.3C21.5 13 18.5 16.5 12 21z",
    "star": "b:M12 2.5l2.9 6.2 6.8.8-5 4.6 1.3 6.7L12 17.5l-6 3.3 1.3-6.7-5-4.6 6.8-.8z",
    "flag": "l:M5 2.5v19|b:M5 4c4-2 7 2 10.5.8 1.5-.5 2.8-.9 4.5-.8v10c-5 0-6 1.5-9 .8-2.3-.5-4-1-6 .2z|s:M9.5 4.2l3.5 1v4l-3.5-.9z",
    "boss": "b:M4.5 9.5 2.5 3l6 3.5h7l6-3.5-2 6.5v4.5c0 3.5-2 5.5-4 6.5v1h-7v-1c-2-1-4-3-4-6.5z|l:M8 11l2.5 1.5M16 11l-2.5 1.5|l:M10 17.2h4",
    "close": "l:M5 5l14 14M19 5 5 19",
    "check": "l:M3.5 12.5l5.5 6L20.5 5.5",
    "plus": "l:M12 4v16M4 12h16",
    "minus": "l:M4 12h16",
    "down": "l:M5 8.5l7 7 7-7",
    "warning": "b:M10.3 4.1a2 2 0 0 1 3.4 0l8 14.2a2 2 0 0 1-1.7 3.2H4a2 2 0 0 1-1.7-3.2z|l:M12 9.5v4|o:12,17.5,1.3",
    "info": "d:12,12,9.5|l:M12 11.5V17|o:12,7.5,1.3",
    "eye": "b:M2 12c2.5-4.5 5.8-6.8 10-6.8S19.5 7.5 22 12c-2.5 4.5-5.8 6.8-10 6.8S4.5 16.5 2 12z|o:12,12,3",
    # entries
    "career": "d:5,19,2.8|l:M7.8 19H16a3.4 3.4 0 0 0 0-6.8H8.5a3.4 3.4 0 0 1 0-6.8H12|l:M16 8.8V2.5|b:M16 2.5l5.5 2.2L16 6.8z",
    "versus": "l:M4.5 21.5 15.5 3M19.5 21.5 8.5 3|b:M15.5 3c2.5-1.3 4 1.2 6.5 0L19 9.8c-2.5 1.2-4-1.2-6.3-.2z|b:M8.5 3C6 1.7 4.5 4.2 2 3l3 6.8c2.5 1.2 4-1.2 6.3-.2z",
    "events": "b:M3 7a2 2 0 0 1 2-2h14a2 2 0 0 1 2 2v12.5a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2z|l:M3 10h18M8 2.5v4M16 2.5v4|s:M12 12l1.1 2.3 2.4.3-1.8 1.7.5 2.5-2.2-1.2-2.2 1.2.5-2.5-1.8-1.7 2.4-.3z",
    "garage": "b:M3 9.5 12 3l9 6.5v12H3z|l:M7 21.5V13h10v8.5M7 17.2h10",
    "store": "b:M4.5 11v9a1.5 1.5 0 0 0 1.5 1.5h12a1.5 1.5 0 0 0 1.5-1.5v-9|b:M4.5 3h15L22 8.5a3.2 3.2 0 0 1-5 2 4 4 0 0 1-5 0 4 4 0 0 1-5 0 3.2 3.2 0 0 1-5-2z|l:M9.5 21.5v-5h5v5",
    "goals": "b:M5 4.5h14a1.5 1.5 0 0 1 1.5 1.5v14a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 20V6A1.5 1.5 0 0 1 5 4.5z|l:M8.5 2.5h7v4h-7z|l:M7.5 14l3 3 6-6.5",
    "bag": "b:M6.5 10h11a4.5 4.5 0 0 1 4.5 4.5v2.5a4.5 4.5 0 0 1-4.5 4.5h-11A4.5 4.5 0 0 1 2 17v-2.5A4.5 4.5 0 0 1 6.5 10z|l:M7.5 10V7.5a2.5 2.5 0 0 1 2.5-2.5h4a2.5 2.5 0 0 1 2.5 2.5V10M2 15h20|s:M10.5 13.5h3V17h-3z",
    # touch controls
    "throttle": "b:M6 10h14a1.8 1.8 0 0 1 1.8 1.8v5.4A1.8 1.8 0 0 1 20 19H6z|l:M6 7.5v14M2 14.5h4M11 10v9M16 10v9|l:M19.5 6C16.5 2.6 12.5 2.6 9.5 5.2M9.2 1.8v3.9h4",
    "brake": "c:12,12,9.5|c:12,12,3.5|l:M12 5.2v.6M18.8 12h-.6M12 18.8v-.6M5.2 12h.6|l:M16.8 7.2l-.4.4M16.8 16.8l-.4-.4M7.2 16.8l.4-.4M7.2 7.2l.4.4",
}

# ---------------------------------------------------------------- coloured
BAG = "M6.5 10h11a4.5 4.5 0 0 1 4.5 4.5v2.5a4.5 4.5 0 0 1-4.5 4.5h-11A4.5 4.5 0 0 1 2 17v-2.5A4.5 4.5 0 0 1 6.5 10z"
HANDLE = "k#%s:M7.5 11V8a2.5 2.5 0 0 1 2.5-2.5h4a2.5 2.5 0 0 1 2.5 2.5v3"
MEDAL = "#%s:M7 2h4l2.5 6-4 2.5L5.5 3z|#%s:M17 2h-4l-2.5 6 4 2.5L18.5 3z|#%s:M12 7.5a7 7 0 1 0 0 14 7 7 0 0 0 0-14z|"
COLOURED = {
    "currency soft": "#FFC92B:M12 1.8l8.8 5.1v10.2L12 22.2l-8.8-5.1V6.9z|#B66A10:M12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8z",
    "currency soft grey": "#C9C2BA:M12 1.8l8.8 5.1v10.2L12 22.2l-8.8-5.1V6.9z|#857B74:M12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8z",
    "currency hard": "#1FC2C0:M12 1.8C9 6 5 10.6 5 15.2a7 7 0 0 0 14 0C19 10.6 15 6 12 1.8z|w:M8.8 15.2a3.2 3.2 0 0 0 2.7 3.1",
    "xp": "#FF8A1F:M12 2l8.5 2.8v6.7c0 5-3.3 8.6-8.5 10.5-5.2-1.9-8.5-5.5-8.5-10.5V4.8z|w:M8 12l4-3.8 4 3.8M8 16.6l4-3.8 4 3.8",
    "level": "#FF8A1F:M12 2l8.5 2.8v6.7c0 5-3.3 8.6-8.5 10.5-5.2-1.9-8.5-5.5-8.5-10.5V4.8z",
    "medal-gold": MEDAL % ("1FA9AE", "1FA9AE", "FFC92B") + "l:M10.6 12.6l1.9-1.1v6.2",
    "medal-silver": MEDAL % ("1FA9AE", "1FA9AE", "D5DCE4") + "l:M9.8 12.9c.3-1 1.1-1.5 2.1-1.5 2.6 0 3 2.2 1.3 3.6l-3.3 2.7h4.6",
    "medal-bronze": MEDAL % ("1FA9AE", "1FA9AE", "E09255") + "l:M9.9 11.6h4.2l-2.2 2.3c3.2-.1 3.3 3.9.2 3.9-1 0-1.8-.3-2.3-1",
    "trophy": "k#FFC92B:M7 5.3H3.7c0 3.7 1.5 5.5 4 6M17 5.3h3.3c0 3.7-1.5 5.5-4 6M12 15.5v3.5|#FFC92B:M6.5 2.5h11V9c0 4-2.3 6.5-5.5 6.5S6.5 13 6.5 9z|#B66A10:M7.5 21.5c0-2 1.5-3 4.5-3s4.5 1 4.5 3z|w:M9.6 5.5v3.5",
    "bag-scrappy": HANDLE % "D9A679" + "|#B07A4C:" + BAG + "|l:M15 14l4 4M19 14l-4 4|l:M5 15h4M5 18h2.5",
    "bag-common": HANDLE % "D6C9BC" + "|#A99A8C:" + BAG + "|l:M2 15.5h20|#FFF8EC:M10 14h4v3.5h-4z",
    "bag-rare": HANDLE % "9CC4FF" + "|#3F86E8:" + BAG + "|#FFF8EC:M6.2 10h2.8v11.5H6.2zM15 10h2.8v11.5H15z",
    "bag-epic": HANDLE % "DE9BF0" + "|#B04BCB:" + BAG + "|#FFF8EC:M12 12.3l1.2 2.4 2.6.3-1.9 1.8.5 2.6-2.4-1.3-2.4 1.3.5-2.6L8.2 15l2.6-.3z",
    "bag-ultra": HANDLE % "FFC92B" + "|#F0532D:" + BAG + "|#FFC92B:M6.5 19.5v-6l3 2.2L12 12.5l2.5 3.2 3-2.2v6z",
}


def draw(icon, line):
    """The SVG elements of an icon, in grid units, with its lines in a colour."""
    out = []
    for part in icon.split("|"):
        if not part:
            continue
        kind, data = part.split(":", 1)
        if kind in ("c", "d", "o"):
            x, y, r = data.split(",")
            fill = {"c": 'fill="none"', "d": f'fill="{line}" fill-opacity=".28"', "o": f'fill="{line}" stroke="none"'}[kind]
            out.append(f'<circle cx="{x}" cy="{y}" r="{r}" {fill}/>')
        elif kind == "l":
            out.append(f'<path d="{data}" fill="none"/>')
        elif kind[0] == "k":
            out.append(f'<path d="{data}" fill="none" stroke-width="5.2"/><path d="{data}" fill="none" stroke="{kind[1:]}" stroke-width="1.8"/>')
        elif kind == "w":
            out.append(f'<path d="{data}" fill="none" stroke="#FFF8EC"/>')
        elif kind == "b":
            out.append(f'<path d="{data}" fill="{line}" fill-opacity=".28"/>')
        elif kind == "s":
            out.append(f'<path d="{data}" fill="{line}" stroke-width="1"/>')
        else:
            out.append(f'<path d="{data}" fill="{kind}"/>')
    return (f'<g stroke="{line}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">'
            + "".join(out) + "</g>")


if __name__ == "__main__":
    folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Icons")
    os.makedirs(folder, exist_ok=True)
    for icons, line in ((ICONS, "#FFFFFF"), (COLOURED, INK)):
        for name, icon in icons.items():
            svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 24 24">{draw(icon, line)}</svg>'
            subprocess.run(["rsvg-convert", "-o", f"{folder}/{name}.png"], input=svg.encode(), check=True)
    print(len(ICONS) + len(COLOURED), "icons")
