import { repeat } from 'lit-html/directives/repeat.js'
import { page, publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { driverGroups } from '../groups/driver-groups'
import { areFirstGroups } from '../mode'
import { markMultiwayResultsStale } from '../simulation'
import { renewGroupCutLists } from './cut-lists'
import { showGeometryOffers } from './geometry-offers'
import { groupCard } from './group-card'
import { addDriverGroup } from './group-edits'

/**
 * Shows every group as it is now, and marks the results stale. A card stays with its group, so focus and scroll
 * position do too.
 */
export function renderDriverGroups(): void {
  markMultiwayResultsStale()
  const cards = repeat(driverGroups, group => group, groupCard)
  renderInto('mwGroupList', cards)
  showGeometryOffers()
  renewGroupCutLists()
}

document.getElementById('mwAddGroup')?.addEventListener('click', () => {
  addDriverGroup()
  // Its corners are set already, and who leaves them so would play a tweeter without its high-pass.
  if (!areFirstGroups()) page.__liveControlSyncGroupCrossover?.(driverGroups.length - 1)
  // The list shows hardly one card at a time, so a new one would stay unseen.
  const list = document.getElementById('mwGroupList')
  list?.scrollTo({ top: list.querySelector<HTMLElement>('.mw-group-card:last-of-type')?.offsetTop })
})

const published = publish({ renderDriverGroups })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
