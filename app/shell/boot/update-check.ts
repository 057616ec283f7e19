import { html, render } from 'lit-html'
import { page, publish } from '../page'
import { ask } from '../server/design-server'
import { compareVersions } from './compare-versions'

declare const __RELEASE_SERVICE__: string

interface Release {
  tag_name?: string
  html_url?: string
  assets?: { name: string; browser_download_url: string }[]
}

/** Address of the latest release: the design server's setting, else the build's, as a phone may have no server. */
async function releaseAddress(): Promise<string> {
  const settings = await ask<{ releaseService?: string }>('/settings').catch(() => undefined)
  return settings?.releaseService || __RELEASE_SERVICE__
}

/** Only the phone build's host says which version is installed, so only there anything is checked. */
export async function checkForAppUpdate(): Promise<void> {
  try {
    const installed = page.AndroidBridge?.getAppVersion?.()
    const address = installed && (await releaseAddress())
    if (!installed || !address) return
    const response = await fetch(address)
    if (!response.ok) return
    const release: Release = await response.json()
    const latest = String(release.tag_name ?? '').replace(/^v/, '')
    if (!latest || compareVersions(latest, installed) <= 0) return
    const download = release.assets?.find(asset => asset.name.endsWith('.apk'))?.browser_download_url
    showAppUpdateBanner(latest, download || release.html_url || '')
  } catch {
    // No network or an unreadable reply: the next start asks again.
  }
}

function showAppUpdateBanner(version: string, address: string): void {
  if (document.getElementById('appUpdateBanner') || !/^https?:\/\//i.test(address)) return
  const banner = document.createElement('div')
  banner.id = 'appUpdateBanner'
  render(
    html`<span>Update ${version} tersedia</span>
      <a class="btn btn-accent" href=${address} target="_blank" rel="noopener noreferrer">Download</a>
      <button @click=${() => banner.remove()}>Nanti</button>`,
    banner,
  )
  document.body.append(banner)
}

const published = publish({ compareVersions, checkForAppUpdate, showAppUpdateBanner })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}
