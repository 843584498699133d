/*
 * Joins the sport libraries into one list and flattens them into a single array of drills, in list
 * order.
 */
import { basketball } from './basketball.ts';
import { cricket } from './cricket.ts';
import { football } from './football.ts';
import { hockey } from './hockey.ts';
import { iceHockey } from './ice-hockey.ts';
import { netball } from './netball.ts';
import { rugby } from './rugby.ts';
import { drillsOf, type SampleDrill, type SportLibrary } from './sample-drill.ts';
import { swimming } from './swimming.ts';
import { tennis } from './tennis.ts';
import { agility } from './warm-up-bank.ts';

export const libraries: SportLibrary[] = [
  hockey,
  netball,
  football,
  rugby,
  cricket,
  basketball,
  tennis,
  swimming,
  iceHockey,
  agility,
];

/**
 * `flatMap` also passes the index and the list, so a second parameter added to `drillsOf` would
 * receive the index.
 */
export const sampleDrills = (): SampleDrill[] => libraries.flatMap(drillsOf);
