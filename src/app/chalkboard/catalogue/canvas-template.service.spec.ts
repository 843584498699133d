/*
 * Checks the search for drawing surfaces, their scaling and the consistency of the catalogue, all
 * against the real layouts instead of samples, so edits to the tables can change the expected
 * values. Each test of the service gets a new instance with a stubbed platform; the last test
 * compares the tables directly.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { beforeEach, describe, expect, it } from 'vitest';
import { canvasTemplates } from './canvas-layouts';
import type { CanvasTemplate } from './canvas-template';
import { CanvasTemplateService } from './canvas-template.service';
import { chalkFields } from './chalk-fields';

describe('CanvasTemplateService', () => {
  let service: CanvasTemplateService;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: Platform, useValue: { is: () => true } }],
    });
    service = TestBed.inject(CanvasTemplateService);
  });

  // The cast holds only if a name matches; otherwise the service returns an array.
  const find = (sport: string, name: string, year?: number) =>
    service.getCanvasTemplates(sport, name, false, year) as CanvasTemplate;

  // `basic300x20016` is missing from the lists because, despite its name, it has no year.
  it.each([
    ['Football', ['basic300x30016', 'fullPitchV16', 'futsalV16']],
    ['Basketball', ['basic300x30016', 'fullCourtV16', 'fullFIBACourtV16']],
    ['Lacrosse', ['basic300x30016', 'fullPitchV16']],
    ['Squash', ['basic300x30016']],
  ])('offers the current drawing surfaces for %s', (sport, names) => {
    const offered = service.getCanvasTemplates(sport, undefined, false, 2016) as CanvasTemplate[];
    expect(offered.map(({ name }) => name)).toEqual(names);
  });

  // The year doesn't restrict a search by name: `fullPitchV` has none, but is found because it
  // precedes `fullPitchV16`. Netball's exact match wins over the earlier `fullCourtV`.
  it.each([
    ['Football', 'fullPitch', 'fullPitchV'],
    ['Netball', 'fullCourt', 'fullCourt'],
    ['Lacrosse', 'goal', 'goal'],
    ['Korfball', 'basic300x300', 'basic300x300'],
    ['', 'halfCourt', 'halfCourt'],
  ])(
    'finds the surface for %s called "%s", or the first one whose name begins so',
    (sport, asked, found) => {
      expect(find(sport, asked, 2016).name).toBe(found);
    },
  );

  it('returns all surfaces of the sport if no name matches', () => {
    const forAll = canvasTemplates.filter(({ sport }) => !sport);
    expect(service.getCanvasTemplates('Squash', 'fullPitch', false)).toHaveLength(forAll.length);
  });

  it("scales a template with the canvas, and changes to it don't affect the catalogue", () => {
    const template = find('Football', 'fullPitchV16');
    const zoomed = { canvasScale: 1.21 };
    // A scale of 0 counts as 1, hence the plain 480 at the end.
    expect([
      template.getCanvasWidth(zoomed),
      template.getCanvasHeight(zoomed),
      template.getLeft(zoomed),
      template.getTop(zoomed),
      template.getPitchScale(zoomed),
      template.getCanvasWidth({ canvasScale: 0 }),
    ]).toEqual([580.8, 847, 611.05, -24.2, 641.3, 480].map((value) => expect.closeTo(value)));
    expect([template.getLineScale(3), find('Hockey', 'fullPitchV16').getLineScale(3)]).toEqual([
      3, 4,
    ]);
    template.canvasWidth = 1;
    expect(find('Football', 'fullPitchV16').canvasWidth).toBe(480);
  });
});

it('every drawing surface of a sport has an existing pitch, and every pitch is used', () => {
  const used = canvasTemplates.filter(({ sport }) => sport).map(({ backgroundId }) => backgroundId);
  expect(new Set(used)).toEqual(new Set(chalkFields.map(({ id }) => id)));
  // The sport is part of the key because names such as `fullPitchV16` recur in several sports.
  const keys = canvasTemplates.map(({ sport, name }) => `${sport} ${name}`);
  expect(new Set(keys).size).toBe(keys.length);
});
