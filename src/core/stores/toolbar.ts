import { defineStore } from 'pinia'
import { ref } from 'vue'

export interface ToolbarActionButton {
  name: string
  icon: string
  clickHandler: () => void
  /** The button's `data-button-type`, by which a pop-over finds its anchor. */
  dataButtonType?: string
  color?: string
  /** What the colour says, for people who can't see it. */
  status?: string
  /** Since when it has been so; the button counts the hours and minutes. */
  since?: Date
  /** `value` names the field of the page that holds the number. */
  badge?: { value: string; isDot?: boolean }
}

const requiredFields = ['name', 'icon', 'clickHandler']

export const useToolbar = defineStore('toolbar', () => {
  const title = ref('Quenlo Fleet Maintenance')
  const actions = ref<ToolbarActionButton[]>([])
  const backButtonIsVisible = ref(false)

  function setToolbarTitle(text: string) {
    title.value = text
  }

  function setToolbarBackButtonVisibility(isVisible: boolean) {
    backButtonIsVisible.value = isVisible
  }

  async function addActionButton({ button, end }: { button: ToolbarActionButton; end?: boolean }) {
    if (!requiredFields.every((field) => Object.hasOwn(button, field)))
      throw new Error(
        `Action Button [${button.name}] is invalid. All Actions must contain 'name', 'icon', 'clickHandler'`,
      )
    if (end) actions.value.push(button)
    else actions.value.unshift(button)
  }

  function removeActionButton(name: string) {
    actions.value = actions.value.filter((button) => button.name !== name)
  }

  /** A refused button is left out; those behind it are still added. */
  async function setActionButtons(buttons: ToolbarActionButton[]) {
    actions.value = []
    await Promise.all(buttons.map((button) => addActionButton({ button, end: true })))
  }

  return {
    title,
    actions,
    backButtonIsVisible,
    setToolbarTitle,
    setToolbarBackButtonVisibility,
    addActionButton,
    removeActionButton,
    setActionButtons,
  }
})
