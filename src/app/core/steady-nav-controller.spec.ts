/*
 * Checks that a navigation which replaces an unfinished one reports its own direction, both
 * through the controller and through the router alone.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { expect, it } from 'vitest';
import { SteadyNavController } from './steady-nav-controller';

@Component({ template: '' })
class Page {}

it.each([
  ['a new root', 'root', (nav: NavController) => nav.navigateRoot('/b')],
  ['a plain link', 'forward', () => TestBed.inject(Router).navigateByUrl('/b')],
])('keeps the direction of %s that replaces a running navigation', async (_, wanted, go) => {
  // This guard never settles, so the navigation to '/a' is still running when '/b' is requested.
  const slow = () => new Promise<boolean>(() => undefined);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'a', component: Page, canActivate: [slow] },
        { path: 'b', component: Page },
      ]),
      { provide: NavController, useClass: SteadyNavController },
    ],
  });
  const nav = TestBed.inject(NavController);
  void nav.navigateRoot('/a');
  // Gives the first navigation time to start before the next one replaces it.
  await new Promise((resolve) => setTimeout(resolve));
  await go(nav);
  expect(nav.consumeTransition().direction).toBe(wanted);
});
