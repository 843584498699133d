/**
 * A pitch, in the form of a tool that places it. This file has no imports, so that scripts can read
 * it, too.
 */
export interface ChalkField {
  /**
   * Doubles as the file name of the button image, because `field` builds the `icon` path from it.
   * A new id therefore needs an image of the same name.
   */
  id: string;
  title: string;
  classCat: 'field';
  /**
   * Starts as false for each pitch, so the catalogue itself marks none as chosen.
   */
  selected: boolean;
  icon: string;
  /**
   * Path of the pitch's picture. It has an argument of its own because it can't be derived from
   * the id: `gaaPitch` uses `gaa/full_pitch`.
   */
  svg: string;
  iconW: number;
  iconH: number;
  /**
   * Not unique: `hockey_outdoor_field` and `hockey_indoor_field` both have `hockey_field`.
   */
  subType: string;
  groupColour: string;
}

/**
 * Fills in what the pitches have in common, so that the table below holds only their differences.
 */
function field(id: string, title: string, file: string, groupColour: string): ChalkField {
  // Older pitches have their sport as subtype, newer ones their own id.
  const kind = /^(hockey|rugby|netball|football)_/.exec(id)?.[1];
  // The pattern needs the sport at the very start of the id with an underscore right after it. So
  // `rugby_outdoor_field` becomes `rugby_field` and `netball_court` becomes `netball_field`, while
  // `rugbyLeague_outdoor_field`, `iceHockey_rink` and `australian_football_pitch` don't match and
  // keep their ids. `futsal` has no underscore, so it needs its own case to become `futsal_field`.
  return {
    id,
    title,
    classCat: 'field',
    selected: false,
    icon: `/drills/img/chalkBoard/canvasObjects/${id}.png`,
    svg: `assets/gfx/chalkBoard/fields/${file}.svg`,
    iconW: 68,
    iconH: 44,
    subType: kind ? `${kind}_field` : id === 'futsal' ? 'futsal_field' : id,
    groupColour,
  };
}

/** The pitches, courts and rinks that canvas templates use as background. */
export const chalkFields: readonly ChalkField[] = [
  field('hockey_outdoor_field', 'Hockey Outdoor Field', 'hockey/field_outdoorKestrova', '#8DBF46'),
  field('hockey_indoor_field', 'Hockey Indoor Field', 'hockey/field_indoorKestrova', '#FFFFFF'),
  field('rugby_outdoor_field', 'Rugby Outdoor Field', 'rugby/Field_Kestrova', '#8DBF46'),
  field('netball_court', 'Netball Court', 'netball/Court_Kestrova', '#FFCC63'),
  field('football_outdoor_field', 'Football Outdoor Field', 'football/Large_Kestrova', '#8DBF46'),
  field('futsal', 'Futsal', 'football/Futsal_Kestrova', '#8DBF46'),
  field('tennis_court', 'Tennis Court', 'tennis/field_courtKestrova', '#8DBF46'),
  field('basketball_court', 'Basketball Court', 'basketball/field_courtKestrova', '#FFCC63'),
  field(
    'basketball_fiba_court',
    'Basketball FIBA Court',
    'basketball/field_FIBAcourtKestrova',
    '#FFCC63',
  ),
  field('gaaPitch', 'GAA Pitch', 'gaa/full_pitch', '#FFCC63'),
  field('handball_court', 'Handball Court', 'handball/field_courtKestrova', '#FFCC63'),
  field('volleyball_court', 'Volleyball Court', 'volleyball/field_courtKestrova', '#FFCC63'),
  field('cricket_pitch', 'Cricket Pitch', 'cricket/field_kestrova', '#FFCC63'),
  field(
    'rugbyLeague_outdoor_field',
    'Rugby League Field',
    'rugby/field_outdoorLeagueKestrova',
    '#FFCC63',
  ),
  field('iceHockey_rink', 'Ice Hockey Field', 'iceHockey/field_rinkKestrova', '#FFCC63'),
  field('rounders_pitch', 'Rounders Field', 'rounders/field_kestrova', '#FFCC63'),
  field('tee_ball_pitch', 'Tee Ball Field', 'teeBall/field_kestrova', '#8DBF46'),
  field('australian_football_pitch', 'AFL Field', 'footy/field_kestrova', '#8DBF46'),
  field('lacrosse_field', 'Lacrosse Field', 'lacrosse/field_kestrova2', '#FFCC63'),
  field('badminton_court', 'Badminton Court', 'badminton/field_courtKestrova', '#66C2FF'),
  field('ultimate_field', 'Ultimate Field', 'ultimate/field_kestrova', '#8DBF46'),
  field('korfball_court', 'Korfball Court', 'korfball/court_kestrova', '#FFFFFF'),
];
