import type { Component } from 'vue'
import { lateComponent } from './lateComponent'
import { loadInTime } from './loadInTime'
import type { SpecificationView } from './plugs'
import { capitalize } from './text'

type Loader = () => Promise<{ default: Component }>

const files = new Map<string, Loader>()
const components = new Map<string, Component>()
const missing = new Set<string>()

/** Offers a room's components under the names that the service's definitions use. None is loaded before it shows. */
export function registerComponents(loaders: Record<string, Loader>) {
  for (const [name, load] of Object.entries(loaders)) {
    files.set(name, load)
    components.set(name, lateComponent(load))
  }
}

/** Definitions write one name in several ways: "ContentList", "contentList" and "content-list" are one component. */
export function inAnySpelling<Named>(name: string, find: (spelling: string) => Named | undefined) {
  const found = find(name)
  if (found) return found
  const camel = name.replace(/-(.)/g, (_, letter: string) => letter.toUpperCase())
  return find(camel) ?? find(capitalize(camel))
}

/** Finds what a definition names. `Plug` is the kind of component that stands in that place; `plugs.ts` has them all. */
export function componentNamed<Plug extends Component>(name?: string | null): Plug | undefined
export function componentNamed(name?: string | null): Component | undefined {
  if (!name) return undefined
  const found = inAnySpelling(name, (spelling) => components.get(spelling))
  if (!found && !missing.has(name)) {
    missing.add(name)
    console.warn(`No room offers a component named "${name}".`)
  }
  return found
}

const fileNamed = (name: string) => inAnySpelling(name, (spelling) => files.get(spelling))

/** For what shows as soon as a record is there: its files come along with the record. Whoever shows it reports a failure. */
export function loadAhead(names: (string | undefined)[]) {
  for (const name of names) if (name) fileNamed(name)?.().catch(() => {})
}

/** For what nobody sees, where words in its place would not be read: rejects when it doesn't come. */
export async function loadNamed<Plug extends Component>(name: string): Promise<Plug | undefined>
export async function loadNamed(name: string): Promise<Component | undefined> {
  const load = fileNamed(name)
  return load && (await loadInTime(load())).default
}

type FirstRead = (key: number) => Promise<unknown>
const firstReads = new Map<string, FirstRead>()

/** What a specification view reads before it shows a stored record: its screen asks for it along with the record. */
export function registerFirstRead(name: string, read: FirstRead) {
  firstReads.set(name, read)
}

export const firstRead = (name = '') => inAnySpelling(name, (spelling) => firstReads.get(spelling))

const childForms = new Map<string, string>()

/** For records that are made together with another one, by their resource: there, no definition names what shows them. */
export function registerChildForm(resource: string, name: string) {
  childForms.set(resource, name)
}

export const childForm = (resource = '') => componentNamed<SpecificationView>(childForms.get(resource))

const creations = new Map<string, string>()

/** The actions of rows that make a record of another kind, each with its resource: they show to whoever may make one. */
export function registerCreations(resources: Record<string, string>) {
  for (const [action, resource] of Object.entries(resources)) creations.set(action, resource)
}

export const resourceCreatedBy = (action: string) => inAnySpelling(action, (spelling) => creations.get(spelling))
